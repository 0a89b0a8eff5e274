import type { JsonObject } from '../../parse';
import { AiDrama } from './drama';
import { AiDramaJson } from './json';

/** A drama's place on a board. */
export interface AiDramaRankEntry {
  readonly drama: AiDrama;
  /** 0 when the service gives none: its place in the list counts then. */
  readonly rank: number;
  /** The figure that the board goes by. */
  readonly score: number | undefined;
}

function count(value: unknown): number | undefined {
  const number = typeof value === 'number' ? value : Number(AiDramaJson.toStr(value).trim() || Number.NaN);
  return Number.isInteger(number) && number >= 0 ? number : undefined;
}

export const AiDramaRankEntry = {
  tryParse(json: JsonObject): AiDramaRankEntry | undefined {
    const drama = AiDrama.tryParse(AiDramaJson.toMap(json.drama) ?? json);
    return drama && { drama, rank: count(json.rank) ?? 0, score: count(json.score) };
  },

  /** "9999", "1.23万"; a dash where there is no figure. */
  metricText({ score }: AiDramaRankEntry): string {
    if (score === undefined) return '—';
    return score < 10_000 ? String(score) : `${(score / 10_000).toFixed(2)}万`;
  },
};
