/*
 * Builds the viewer's favourite, watched and liked dramas from one class, to which each factory
 * gives its requests, texts and way of removal. `DramaRecords` ties a paged list to a `Choice`:
 * the chosen ids go to `remove`, and the ids that come back are those that are really gone.
 * Favourites and likes are taken back with one request per drama and also change the shared viewer
 * marks, while the history sends its ids together.
 */
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import type { Matter } from '@/core/state/changes';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import type { ApiAnswer } from '@/domain/api_answer';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { AiDramaFavoriteRecord, AiDramaHistory, type AiDramaRecord } from '@/domain/models/ai_drama/records';
import type { JsonObject } from '@/domain/parse';
import { Choice } from '@/kit/choosing/choice';
import type { PagedList } from '@/kit/paged/paged_list';
import { AiDramaNav } from './ai_drama_nav';
import { AiDramaFavoriteAction } from './drama_actions';
import { dramaPages } from './drama_pages';
import { aiDramaFormatTime } from './drama_texts';

interface RecordsOptions<T extends AiDramaRecord> {
  shows: Matter;
  fetchPage: (page: number) => Promise<ApiAnswer>;
  parseItem: (entry: JsonObject) => T | undefined;
  emptyText: string;
  subtitleOf?: (record: T) => string;
  metaOf?: (record: T) => string;
  open: (drama: AiDrama) => Promise<unknown>;
  /** Answers which of them are gone. */
  remove: (dramaIds: number[]) => Promise<number[]>;
  question: (count: number) => string;
  label?: string;
  /**
   * Removes everything with one request that names no ids; `run` answers whether it worked. Only
   * the history offers this.
   */
  clear?: { question: string; run: () => Promise<boolean> };
}

/** Dramas that the viewer has left a mark on, and the removal of such marks. Whoever shows them disposes of them. */
export class DramaRecords<T extends AiDramaRecord = AiDramaRecord> {
  readonly list: PagedList<T>;
  readonly choice: Choice;

  constructor(readonly options: RecordsOptions<T>) {
    const { fetchPage, parseItem, shows, remove, question, label, clear } = options;
    // Has to exist before the choice, which is given this same list. Rows are told apart by the
    // drama's id, which is also what `remove` receives.
    this.list = dramaPages({ fetchPage, parseItem, keyOf: ({ drama }) => drama.id, shows: [shows] });
    this.choice = new Choice({
      list: this.list,
      question,
      label,
      async remove(ids) {
        const removed = await remove(ids);
        // Undefined means that all went. With 3 ids asked for and 2 gone, the answer is a failure
        // that still names those 2.
        return removed.length < ids.length ? { failure: '请稍后再试', removed } : undefined;
      },
      clear: clear && {
        question: clear.question,
        run: async () => ((await clear.run()) ? undefined : { failure: '请稍后再试' }),
      },
    });
  }

  dispose(): void {
    this.list.dispose();
    this.choice.dispose();
  }
}

/** Asks for one after the other and stops at the first that gets no answer. */
async function each(ids: number[], remove: (id: number) => Promise<boolean | undefined>): Promise<number[]> {
  const removed: number[] = [];
  for (const id of ids) {
    const isGone = await remove(id);
    // Undefined ends the loop but keeps what was removed so far, while false only leaves this id
    // out. For ids 1, 2, 3 answered with true and then undefined, the result is [1] and 3 is not
    // asked for.
    if (isGone === undefined) break;
    if (isGone) removed.push(id);
  }
  return removed;
}

export const favoriteDramas = (noun = 'AI短剧收藏') =>
  new DramaRecords({
    shows: 'favourites',
    fetchPage: AiDramaApiRepository.getMyFavorite,
    parseItem: AiDramaFavoriteRecord.tryParse,
    emptyText: '暂无收藏的短剧',
    open: ({ id }) => AiDramaNav.toDetail(id),
    question: (count) => `确定删除${count}条${noun}吗？`,
    remove: (ids) =>
      each(ids, async (id) => {
        // No toast for a single drama: the choice gets one failure for the whole removal.
        const isFavorite = await AiDramaFavoriteAction.update(id, false, { showError: false });
        // `update` answers whether the drama is a favourite now, `each` wants to know whether it
        // is gone. So the answer is turned round, and undefined must stay undefined to stop the
        // loop.
        return isFavorite === undefined ? undefined : !isFavorite;
      }),
  });

export const watchedDramas = (noun = 'AI短剧播放记录', emptyText = '暂无短剧观看记录') =>
  new DramaRecords({
    shows: 'history',
    fetchPage: AiDramaApiRepository.getMyHistory,
    parseItem: AiDramaHistory.tryParse,
    emptyText,
    subtitleOf: AiDramaHistory.progressLabel,
    metaOf: ({ updatedSeconds }) => aiDramaFormatTime(updatedSeconds),
    open: (drama) => AiDramaNav.toPlayer(drama),
    question: (count) => `确定删除${count}条${noun}吗？`,
    // All or nothing: one code answers for the whole batch, so either every id counts as removed
    // or none does.
    remove: async (dramaIds) => ((await AiDramaApiRepository.removeMyHistory({ dramaIds })).code === 1 ? dramaIds : []),
    clear: {
      question: `确定清空所有${noun}吗？清空后将永久无法找回，请谨慎操作。`,
      run: async () => (await AiDramaApiRepository.removeMyHistory({ all: true })).code === 1,
    },
  });

export const likedDramas = () =>
  new DramaRecords({
    shows: 'likes',
    fetchPage: AiDramaApiRepository.getMyLike,
    parseItem(entry) {
      // The drama may lie under `drama` or be the entry itself. It is wrapped again below, because
      // keys and rows read it from `record.drama`.
      const drama = AiDrama.tryParse(AiDramaJson.toMap(entry.drama) ?? entry);
      return drama && { drama };
    },
    emptyText: '暂无点赞的短剧',
    open: (drama) => AiDramaNav.toPlayer(drama),
    label: '取消点赞',
    question: (count) => `确定取消点赞这${count}部剧吗？`,
    remove: (ids) =>
      each(ids, async (id) => {
        const { code } = await AiDramaApiRepository.setLike(id, false);
        if (code === 1) viewerMarks.set(marks.likedDrama(id), false);
        // A code other than 1 gives false, not undefined, so the remaining likes are still tried,
        // unlike with the favourites.
        return code === 1;
      }),
  });
