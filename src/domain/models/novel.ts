import { cutCharacters, cutText } from '../characters';
import { eachName } from '../identity';
import { anyText, isObject, type JsonObject } from '../parse';
import { Thread } from './community';

/** What readers of the service's older and newer posts may find a value to be. */
type Candidates = readonly unknown[];

const firstOf = <T>(candidates: Candidates, read: (value: unknown) => T | undefined): T | undefined => {
  for (const candidate of candidates) {
    const value = read(candidate);
    if (value !== undefined) return value;
  }
  return undefined;
};

const numberOf = (value: unknown): number | undefined => {
  if (typeof value === 'number') return Number.isFinite(value) ? value : undefined;
  if (typeof value !== 'string' || value.trim() === '') return undefined;
  const number = Number(value);
  return Number.isFinite(number) ? number : undefined;
};

const truthOf = (value: unknown): boolean | undefined => {
  if (typeof value === 'boolean') return value;
  if (typeof value === 'number') return value === 1;
  const word = typeof value === 'string' ? value.toLowerCase() : '';
  return word === 'true' || word === '1' ? true : word === 'false' || word === '0' ? false : undefined;
};

/** The first of several places where a value may stand. */
export const first = {
  text: (...from: Candidates): string =>
    firstOf(from, (value) => (typeof value === 'string' && value.trim() !== '' ? value.trim() : undefined)) ?? '',
  number: (...from: Candidates): number => firstOf(from, numberOf) ?? 0,
  whole: (...from: Candidates): number => Math.trunc(first.number(...from)),
  truth: (...from: Candidates): boolean => firstOf(from, truthOf) ?? false,
};

/** Words given as a list, or as one text with commas, "#" or blanks between them. */
export function tagsOf(value: unknown): string[] {
  if (Array.isArray(value)) return eachName(value.map(anyText));
  return typeof value === 'string' ? eachName(value.split(/[,，#\s]+/)) : [];
}

/** The beginning of a text in one paragraph. */
export function summaryOf(content: string): string {
  return cutText(content.replace(/\s+/g, ' ').trim(), 120);
}

/** Fen as coins: one is worth a yuan. */
const coins = (fen: number): string => (fen / 100).toFixed(2);

export const objectAt = (json: JsonObject, key: string): JsonObject => {
  const value = json[key];
  return isObject(value) ? value : {};
};

/** What a chapter costs, wherever the post says it. */
export function priceOf(post: JsonObject): { priceFen: number; priceText: string } {
  const places = [post, objectAt(post, 'novel'), objectAt(post, 'ext_info')];
  const fen = first.whole(...places.map((place) => place.unlock_price));
  const text = first.text(...places.map((place) => place.unlock_price_text));
  if (fen >= 1) return { priceFen: fen, priceText: text || coins(fen) };
  const read = Number(text);
  return { priceFen: read > 0 ? Math.round(read * 100) : 0, priceText: text };
}

/** One chapter of a novel. Each is a post of the community. */
export interface NovelItem {
  readonly thread: Thread;
  readonly title: string;
  readonly chapterTitle: string;
  readonly summary: string;
  /** The whole text, or as much as may be read before it is bought. */
  readonly content: string;
  /** 0 where the service names none. */
  readonly priceFen: number;
  /** In coins. */
  readonly displayPriceText: string;
  readonly isPaid: boolean;
  readonly contentLocked: boolean;
  readonly pinned: boolean;
  readonly viewCount: number;
  readonly tags: readonly string[];
}

const titleLength = 24;

/** Reads a post as a chapter. */
export function parseNovel(post: JsonObject, pinned = false): NovelItem {
  const thread = Thread.fromApiPost(post);
  const novel = objectAt(post, 'novel');
  const info = objectAt(post, 'ext_info');
  const places = [post, novel, info];
  const firstLine = thread.content.split(/[\r\n]+/).find((line) => line.trim() !== '');
  const title =
    first.text(novel.book_title, novel.title, post.book_title, post.novel_title, post.title) ||
    cutCharacters(firstLine?.trim() ?? '', titleLength) ||
    `小说章节 ${thread.id}`;
  const { priceFen, priceText } = priceOf(post);
  const amount = first.number(
    novel.unlock_amount,
    novel.price,
    post.unlock_amount,
    post.price,
    info.unlock_amount,
    info.price,
  );
  const saysPaid = places.some((place) => 'is_paid' in place || 'unlock_price' in place);
  const tags = tagsOf(info.tags ?? post.tags);
  return {
    thread,
    title,
    chapterTitle: first.text(novel.chapter_title, post.chapter_title, post.section_title) || title,
    summary: summaryOf(thread.content),
    content: thread.content,
    priceFen: priceFen || (saysPaid ? 0 : Math.round(amount * 100)),
    displayPriceText: priceText || amount.toFixed(2),
    isPaid: saysPaid
      ? priceFen >= 1 && first.truth(...places.map((place) => place.is_paid))
      : amount > 0 || first.truth(novel.paid, post.paid, info.paid),
    contentLocked: first.truth(...places.map((place) => place.content_locked)),
    pinned: pinned || first.truth(post.is_top, post.top, post.pinned),
    viewCount: first.whole(info.view_count, info.views, post.view_count, post.views, post.read_count),
    tags: tags.length > 0 ? tags : ['小说'],
  };
}

/** Ids from 1 on are the service's own boards. */
export const isNovelCategory = ({ id, name }: { id: number; name: string }): boolean =>
  id >= 1 && name.includes('小说');
