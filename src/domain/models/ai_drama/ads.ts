import { isObject, parseList } from '../../parse';
import { Ad } from '../ad';
import { aiDramaResponseData } from './answers';

/** The advertisements among the AI dramas, by where they stand. */
export interface AiDramaAdPlacements {
  /** On top of the first channel. */
  readonly bannerAds: readonly Ad[];
  /** Between its floors. */
  readonly feedAds: readonly Ad[];
}

const positions = { bannerAds: 'ai_drama_banner', feedAds: 'ai_drama_recommend_page' };

const isShown = ({ id, show, status, advertisement_type, image_url }: Ad) =>
  id > 0 && show && status === 0 && advertisement_type === 1 && image_url.trim() !== '';

export const AiDramaAdPlacements = {
  /** Each advertisement once for each place. */
  fromAds(ads: readonly Ad[]): AiDramaAdPlacements {
    const at = (position: string) => {
      const fitting = ads.filter((ad) => isShown(ad) && ad.display_position.trim() === position);
      return fitting.filter(({ id }, place) => fitting.findIndex((ad) => ad.id === id) === place);
    };
    return { bannerAds: at(positions.bannerAds), feedAds: at(positions.feedAds) };
  },

  /** Undefined for an answer without a list of advertisements. */
  fromResponse(answer: { readonly [key: string]: unknown }): AiDramaAdPlacements | undefined {
    const { ads } = aiDramaResponseData(answer);
    return Array.isArray(ads) ? AiDramaAdPlacements.fromAds(parseList(ads.filter(isObject), Ad.fromJson)) : undefined;
  },
};
