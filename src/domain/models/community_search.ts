/*
 * Turns one search hit into a list item. The post is decoded as a `Thread`, while title, price and
 * lock flags are gathered from the raw answer, since they may stand on the post itself, under
 * `novel` or under `ext_info`. A hit without a hash throws.
 */
import { cutText } from '../characters';
import { type JsonObject, RecordError } from '../parse';
import { Thread } from './community';
import { first, objectAt, priceOf, summaryOf, tagsOf } from './novel';

/** A post or a novel that a search has found. */
export interface CommunitySearchItem {
  readonly thread: Thread;
  readonly title: string;
  readonly summary: string;
  readonly tags: readonly string[];
  readonly isNovel: boolean;
  readonly isPaid: boolean;
  readonly isUnlocked: boolean;
  readonly contentLocked: boolean;
  /** In coins; empty where no price is named. */
  readonly displayPriceText: string;
}

const titleLength = 24;

/**
 * Takes the first line of the trimmed content, cut to `titleLength`: "Hi\nthere" gives "Hi". Blank
 * content gets the fixed text instead.
 */
function titleOf(content: string): string {
  const [line = ''] = content.trim().split(/[\r\n]+/);
  return line === '' ? '社区内容' : cutText(line.trim(), titleLength);
}

/** `isNovelBoard` tells whether the board of a post holds novels. */
export function parseFound(post: JsonObject, isNovelBoard: (id: number) => boolean): CommunitySearchItem {
  const thread = Thread.fromApiPost(post);
  // It is opened by that.
  if (thread.hash === '') throw RecordError.of('a post with a hash', post);
  const novel = objectAt(post, 'novel');
  const info = objectAt(post, 'ext_info');
  const places = [post, novel, info];
  const { priceText } = priceOf(post);
  // A paid flag counts only together with a price, so an item marked paid has a price text to
  // show.
  const isPaid = priceText !== '' && first.truth(...places.map((place) => place.is_paid));
  const module = first.text(...places.map((place) => place.top_module));
  // `||` lets an empty title fall through to one made from the content. A paid item counts as a
  // novel whatever its board.
  return {
    thread,
    title:
      first.text(post.title, post.book_title, post.novel_title, novel.title, novel.book_title, novel.chapter_title) ||
      titleOf(thread.content),
    summary: summaryOf(thread.content),
    tags: tagsOf(info.tags ?? post.tags),
    isNovel: isPaid || module.includes('小说') || isNovelBoard(thread.category),
    isPaid,
    isUnlocked: first.truth(...places.map((place) => place.is_buy), ...places.map((place) => place.is_unlocked)),
    contentLocked: first.truth(...places.map((place) => place.content_locked)),
    displayPriceText: priceText,
  };
}
