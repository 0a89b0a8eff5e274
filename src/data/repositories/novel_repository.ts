import { CatalogCache } from '@/core/globals/catalog_cache';
import { CommunityAPI } from '@/core/services/api_community';
import { UserSessionService } from '@/core/services/user_session_service';
import type { ApiAnswer } from '@/domain/api_answer';
import { Comment, CommunityCategory, Thread } from '@/domain/models/community';
import { isNovelCategory, type NovelItem, parseNovel } from '@/domain/models/novel';
import { isObject, looseInt, parseList } from '@/domain/parse';

/** The three shelves of the hall, with what the service calls them. */
export const NovelShelf = { all: 0, paid: 2, free: 1 } as const;
export type NovelShelf = (typeof NovelShelf)[keyof typeof NovelShelf];

/** A row of the hall: a chapter, or a post that is pinned above them. */
export interface NovelListEntry {
  thread: Thread;
  novel?: NovelItem;
}

export interface NovelQuery {
  board: number;
  shelf: NovelShelf;
  /** Only what holds it; the service does not look for words here. */
  keyword: string;
}

type Data = { readonly [key: string]: unknown };

function dataOf({ code, data, error, message }: ApiAnswer<object>, failure: string): Data {
  if (code === 1) return (data ?? {}) as Data;
  UserSessionService.loginOut(code);
  throw new Error(String(error || message || failure));
}

const novelEntry = (post: unknown, pinned: boolean): NovelListEntry => {
  const novel = parseNovel(isObject(post) ? post : {}, pinned);
  return { thread: novel.thread, novel };
};

const holds = ({ thread, novel }: NovelListEntry, word: string): boolean => {
  const texts = novel
    ? [novel.title, novel.chapterTitle, novel.content]
    : [thread.title, thread.content, thread.user_name, thread.ext_info.user_name];
  return texts.some((text) => text.toLowerCase().includes(word));
};

/** The chapters of a board, and one of them with its reviews. */
export const NovelRepository = {
  /** The board on which novels stand; undefined when the service has none. */
  async findBoard(): Promise<number | undefined> {
    const known = CatalogCache.communityCategorys.find(isNovelCategory);
    if (known) return known.id;
    const { code, list } = await CommunityAPI.getCategorys();
    return code === 1 ? parseList(list, CommunityCategory.fromJson).find(isNovelCategory)?.id : undefined;
  },

  async fetchNovels(
    { board, shelf, keyword }: NovelQuery,
    from = 0,
  ): Promise<{ items: NovelListEntry[]; next: number | undefined }> {
    const word = keyword.trim().toLowerCase();
    for (let cursor = from; ; ) {
      const data = dataOf(await CommunityAPI.getList(board, cursor, shelf), '小说列表加载失败');
      const pinned = cursor === 0 ? parseList(data.top_list, Thread.fromApiPost) : [];
      const entries = [
        ...pinned.map((thread) => (Thread.isNovel(thread) ? novelEntry(thread.post, true) : { thread })),
        ...parseList(data.list, (post) => novelEntry(post, false)),
      ];
      const items = entries.filter((entry) => word === '' || holds(entry, word));
      const next = looseInt(data.last_id) ?? 0;
      const isLast = !Array.isArray(data.list) || data.list.length === 0 || next < 1 || next === cursor;
      if (isLast) return { items, next: undefined };
      // A page without the word is no end.
      if (items.length > 0) return { items, next };
      cursor = next;
    }
  },

  async fetchNovelDetail(hash: string): Promise<NovelItem> {
    if (hash === '') throw new Error('小说参数错误');
    const { post } = dataOf(await CommunityAPI.getInfo(hash), '小说详情加载失败');
    if (!isObject(post)) throw new Error('小说详情数据为空');
    return parseNovel(post);
  },

  async loadComments(hash: string, cursor = 0): Promise<{ items: Comment[]; next: number | undefined }> {
    const data = dataOf(await CommunityAPI.getCommentList(hash, cursor), '书评加载失败');
    return { items: parseList(data.comments, Comment.fromJson), next: looseInt(data.last_id) ?? undefined };
  },
};
