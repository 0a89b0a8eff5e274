import type { VideoModel } from '@/domain/models/video';

/** One card of a list: two videos side by side, or a single large one. */
export interface CardRow {
  first: VideoModel;
  /** Undefined where the list ends with a single one. */
  second: VideoModel | undefined;
  isBig: boolean;
  /** An advertisement and short videos follow the card. */
  hasSection: boolean;
}

/** No tag is chosen. */
export const allTags = '全部';

/** Cards are known by the video that they begin with. */
export const firstOf = ({ first }: CardRow): number => first.id;

const bigEvery = 7;
const sectionEvery = 12;

const sameRow = (a: CardRow, b: CardRow): boolean =>
  a.second === b.second && a.isBig === b.isBig && a.hasSection === b.hasSection;

/**
 * Puts videos into cards: every seventh is large, and a section follows the card with every twelfth. A card that
 * stays the same when more videos come is the same object, so it is not drawn again.
 */
export function cardRows(): (videos: readonly VideoModel[]) => CardRow[] {
  const made = new WeakMap<VideoModel, CardRow>();
  return (videos) => {
    const rows: CardRow[] = [];
    for (let at = 0; at < videos.length; ) {
      const isBig = at % bigEvery === bigEvery - 1;
      const end = Math.min(at + (isBig ? 1 : 2), videos.length);
      const hasSection = Math.floor(at / sectionEvery) < Math.floor(end / sectionEvery);
      const first = videos[at]!;
      const row: CardRow = { first, second: isBig ? undefined : videos[at + 1], isBig, hasSection };
      const old = made.get(first);
      const kept = old && sameRow(old, row) ? old : row;
      made.set(first, kept);
      rows.push(kept);
      at = end;
    }
    return rows;
  };
}
