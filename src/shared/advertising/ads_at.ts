import { ServerConfig } from '@/core/globals/server_config';
import { Ad, type AdPosition } from '@/domain/models/ad';

/** The advertisements for one place, as the configuration lists them now. */
export const adsAt = (position: AdPosition): Ad[] =>
  ServerConfig.appConfig.ads.filter((ad) => Ad.matchesDisplayPosition(ad, position));
