import { CatalogCache } from '@/core/globals/catalog_cache';
import { CommunityAPI } from '@/core/services/api/api_community';
import { rowsOf } from '@/core/utils/rows_of';
import { listUnder } from '@/domain/api_answer';
import { Comment, CommunityCategory, Thread } from '@/domain/models/community';
import { isNovelCategory, type NovelItem, parseNovel } from '@/domain/models/novel';
import { anObject, isObject, looseInt } from '@/domain/parse';
import { dataOf } from '../data_of';

/** The three shelves of the hall, with what the service calls them. */
export const NovelShelf = { all: 0, paid: 2, free: 1 } as const;
export type NovelShelf = (typeof NovelShelf)[keyof typeof NovelShelf];

/** A row of the hall: a chapter, or a post that is pinned above them. */
export interface NovelListEntry {
  thread: Thread;
  novel?: NovelItem;
}

interface NovelQuery {
  board: number;
  shelf: NovelShelf;
  /** Only what holds it; the service does not look for words here. */
  keyword: string;
}

/** Whether posts of this board are chapters, which need a title. */
export const isNovelBoard = (board: number): boolean =>
  CatalogCache.communityCategorys.some((one) => one.id === board && isNovelCategory(one));

const novelEntry = (post: unknown, pinned: boolean): NovelListEntry => {
  const novel = parseNovel(anObject(post), pinned);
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
    return code === 1 ? rowsOf(list, CommunityCategory.fromJson, '社区分类').find(isNovelCategory)?.id : undefined;
  },

  /** One page; it may hold nothing of what is wanted, and yet be followed by others. */
  async fetchNovels(
    { board, shelf, keyword }: NovelQuery,
    cursor = 0,
  ): Promise<{ items: NovelListEntry[]; next: number | undefined; goesOn: boolean }> {
    const word = keyword.trim().toLowerCase();
    const data = dataOf(await CommunityAPI.getList(board, cursor, shelf), { failure: '小说列表加载失败' });
    const rows = listUnder(data, 'list');
    const pinned = cursor === 0 ? rowsOf(data.top_list, Thread.fromApiPost, '置顶帖子') : [];
    const entries = [
      ...pinned.map((thread) => (Thread.isNovel(thread) ? novelEntry(thread.post, true) : { thread })),
      ...rowsOf(rows, (post) => novelEntry(post, false), '小说列表'),
    ];
    const items = entries.filter((entry) => word === '' || holds(entry, word));
    const next = looseInt(data.last_id) ?? 0;
    const goesOn = rows.length > 0 && next > 0;
    return { items, next: goesOn ? next : undefined, goesOn };
  },

  async fetchNovelDetail(hash: string): Promise<NovelItem> {
    if (hash === '') throw new Error('小说参数错误');
    const { post } = dataOf(await CommunityAPI.getInfo(hash), { failure: '小说详情加载失败' });
    if (!isObject(post)) throw new Error('小说详情数据为空');
    return parseNovel(post);
  },

  async loadComments(hash: string, cursor = 0): Promise<{ items: Comment[]; next: number | undefined }> {
    const data = dataOf(await CommunityAPI.getCommentList(hash, cursor), { failure: '书评加载失败' });
    return {
      items: rowsOf(listUnder(data, 'comments'), Comment.fromJson, '书评'),
      next: looseInt(data.last_id) ?? undefined,
    };
  },
};
