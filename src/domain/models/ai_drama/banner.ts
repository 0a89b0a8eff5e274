import type { JsonObject } from '../../parse';
import { AiDrama } from './drama';
import { AiDramaJson } from './json';

const { toStr, parseList } = AiDramaJson;

/** A recommended drama. Some come without their tags or their author. */
export interface AiDramaBannerItem {
  /** As much of the drama as the entry tells. */
  readonly drama: AiDrama;
  readonly hasTags: boolean;
}

export const AiDramaBannerItem = {
  tryParse(json: JsonObject): AiDramaBannerItem | undefined {
    const cover = toStr(json.cover).trim();
    const { drama_id: id, title, tags, author } = json;
    // Without these keys a drama counts as free: nothing is known of its price.
    const drama = AiDrama.tryParse({ id, title, tags, author, cover_v: cover, cover_h: cover });
    return drama && cover !== '' ? { drama, hasTags: Array.isArray(tags) } : undefined;
  },

  /** The first entry of each drama. */
  parseList(value: unknown): AiDramaBannerItem[] {
    const items = parseList(value, AiDramaBannerItem.tryParse);
    const idOf = ({ drama }: AiDramaBannerItem) => drama.id;
    return items.filter((item, at) => items.findIndex((each) => idOf(each) === idOf(item)) === at);
  },

  /** The entry as a card, completed by what the drama's detail says. */
  toCardDrama({ drama, hasTags }: AiDramaBannerItem, detail?: AiDrama): AiDrama {
    const told = hasTags ? drama : (detail ?? drama);
    const { hasPayMode, payMode } = detail ?? drama;
    return {
      ...drama,
      hasPayMode,
      payMode,
      tags: told.tags,
      tagIds: told.tagIds,
      author: drama.author ?? detail?.author,
    };
  },
};
