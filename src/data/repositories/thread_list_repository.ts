import { KeptAnswers } from '@/core/cache/kept_answers';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { CommunityAPI } from '@/core/services/api/api_community';
import { UserAPI } from '@/core/services/api/api_user';
import type { Matter } from '@/core/state/changes';
import { appLog } from '@/core/utils/log_service';
import { rowsOf } from '@/core/utils/rows_of';
import { type ApiAnswer, listUnder } from '@/domain/api_answer';
import { Thread } from '@/domain/models/community';
import { User } from '@/domain/models/user';
import { looseInt } from '@/domain/parse';
import { dataOf } from '../data_of';

/** The service's own boards begin at 1; the rankings have names. */
export type Board = number | 'like' | 'comment' | 'reward';
/** What those write whom the viewer follows. */
export const followBoard = 0;
/** The day's most talked-about posts. */
export const hotBoard = -3;

const minute = 60_000;

/** One page of a board. It may be left without threads, and yet be followed by others. */
export interface ThreadPage {
  /** Shown above the others; only the first page has any. */
  pinned: readonly Thread[];
  threads: readonly Thread[];
  /** The cursor of the page after this one; undefined at the end. */
  next: number | undefined;
}

/** What changes a board for this viewer alone. */
export const mattersOf = (board: Board): readonly Matter[] => (board === followBoard ? ['follows'] : []);

/** Codes with which the boards also say that all went well. */
const accepted = [0, 200];

const threadsOf = (rows: unknown): Thread[] => rowsOf(rows, Thread.fromApiPost, '社区列表');

/** New posts with something to see, and nothing pinned above them. */
const isLatest = (board: Board): boolean =>
  CatalogCache.communityCategorys.some(({ id, name }) => id === board && name.trim() === '最新');

function ask(board: Board, cursor: number): Promise<ApiAnswer<object>> {
  if (board === followBoard) return CommunityAPI.getFollowList(cursor);
  if (board === hotBoard) return CommunityAPI.getHotList();
  return typeof board === 'number' ? CommunityAPI.getList(board, cursor) : CommunityAPI.getRank(board);
}

async function load(board: Board, cursor = 0): Promise<ThreadPage> {
  const latest = isLatest(board);
  const data = dataOf(await ask(board, cursor), { failure: '未知原因', accepted });
  const { top_list, last_id } = data;
  const list = listUnder(data, 'list');
  // A ranking without its list is no empty ranking.
  if (typeof board === 'string' && !data.list) throw new Error('返回内容异常');
  const next = looseInt(last_id) ?? cursor;
  const threads = threadsOf(list).filter((thread) => !latest || Thread.isLatestEligible(thread));
  const pinned = cursor === 0 && !latest ? threadsOf(top_list) : [];
  const isLast = list.length === 0 || next < 1 || next === cursor;
  return { pinned, threads, next: isLast ? undefined : next };
}

const boards = new KeptAnswers<Board, ThreadPage>({
  load,
  // What is hot, or ranked, changes sooner.
  usableFor: (board) => (board === hotBoard || typeof board === 'string' ? 5 : 6) * minute,
  shows: (board) => mattersOf(board),
});

const followed = new KeptAnswers<'all', readonly User[]>({
  async load() {
    const { follow } = dataOf(await UserAPI.getFollow('update', 0), { failure: '关注列表加载失败', accepted });
    return rowsOf(follow, User.fromJson, '关注列表');
  },
  usableFor: () => 5 * minute,
  shows: () => ['follows'],
});

/** The lists of the community. Their first pages are kept, so that a board shows as soon as it is opened. */
export class ThreadListRepository {
  static readonly instance = new ThreadListRepository();

  readonly boards = boards;
  /** Whom the viewer follows. */
  readonly followed = followed;

  fetchPage(board: Board, cursor: number): Promise<ThreadPage> {
    return load(board, cursor);
  }

  /** Loads what somebody is likely to open next. When it fails, it loads when it is opened. */
  preload(...wanted: readonly Board[]): void {
    for (const board of wanted)
      this.boards.get(board).catch((error: unknown) => appLog(`预加载社区数据失败: ${error}`));
  }
}
