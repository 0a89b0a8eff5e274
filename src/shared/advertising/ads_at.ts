import { ServerConfig } from '@/core/globals/server_config';
import { useWatched } from '@/core/state/watched';
import { Ad, type AdPosition } from '@/domain/models/ad';

/** The advertisements for one place, as the configuration lists them now. All but a line of words need their picture. */
export const adsAt = (position: AdPosition, ads: readonly Ad[] = ServerConfig.appConfig.ads): Ad[] =>
  ads.filter(
    (ad) =>
      Ad.matchesDisplayPosition(ad, position) && (position === 'short_video_bottom_text' || ad.image_url.trim() !== ''),
  );

/** The same, also when the service names them late. */
export function useAdsAt(position: AdPosition): Ad[] {
  useWatched(ServerConfig, ({ appConfig }) => appConfig.ads);
  return adsAt(position);
}
