/*
 * Joins a paged list of videos with a choice that removes some or all of them, and builds this
 * pair for favourites and for the watch history. Rows flow from the service through the list to
 * the view; removal goes through the choice to the service, and after a success the viewer's marks
 * are cleared.
 */
import { SocialAPI } from '@/core/services/api/api_social';
import type { Matter } from '@/core/state/changes';
import { type Mark, marks, viewerMarks } from '@/core/state/viewer_marks';
import type { ApiAnswer } from '@/domain/api_answer';
import { VideoModel } from '@/domain/models/video';
import { Choice, type NotRemoved } from '@/kit/choosing/choice';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';

interface VideoRecordsOptions {
  /** What such records are called in questions. */
  noun: string;
  shows: Matter;
  /** Under which name the rows stand in the answer. */
  rows: string;
  fetch: (cursor: number) => Promise<ApiAnswer<Record<string, unknown>>>;
  /** Without hashes it means all of them. */
  remove: (hashes?: string[]) => Promise<ApiAnswer>;
  /** What every other view of a removed video shows no longer. */
  mark?: (hash: string) => Mark;
}

/**
 * Undefined stands for success. Any code but 1 is a failure, with an empty text if the service
 * gave none.
 */
const notRemoved = ({ code, error = '' }: ApiAnswer): NotRemoved<string> | undefined =>
  code === 1 ? undefined : { failure: error };

/** Long and short videos on which the viewer has left a mark, and the removal of such marks. */
export class VideoRecords {
  readonly list: PagedList<VideoModel>;
  readonly choice: Choice<string>;

  constructor({ noun, shows, rows, fetch, remove, mark }: VideoRecordsOptions) {
    const list = new PagedList<VideoModel>({
      load: async (cursor = 0) => answerPage(await fetch(cursor), rows, VideoModel.fromJson, '视频加载失败'),
      // The hash is also what the choice collects and the service removes, so the three must stay
      // the same.
      key: ({ hash }) => hash,
      shows: [shows],
    });
    // Does nothing for records without a mark, such as the history.
    const unmark = (hashes: readonly string[]) => {
      if (mark) for (const hash of hashes) viewerMarks.set(mark(hash), false);
    };
    this.list = list;
    this.choice = new Choice<string>({
      list,
      question: (count) => `确定删除${count}条长/短视频${noun}吗？`,
      async remove(hashes) {
        // Marks are touched after the service has agreed, so a refused removal leaves them as they
        // were.
        const rest = notRemoved(await remove(hashes));
        if (!rest) unmark(hashes);
        return rest;
      },
      clear: {
        question: `确定清空所有长/短视频${noun}吗？清空后将永久无法找回，请谨慎操作。`,
        async run() {
          const rest = notRemoved(await remove());
          // The service clears everything, but marks can be lifted just for the rows loaded so
          // far, whose hashes are known here.
          if (!rest) unmark(list.state.items.map(({ hash }) => hash));
          return rest;
        },
      },
    });
  }

  dispose(): void {
    this.list.dispose();
    this.choice.dispose();
  }
}

export const favouriteVideos = (): VideoRecords =>
  new VideoRecords({
    noun: '收藏',
    shows: 'favourites',
    rows: 'favorites',
    fetch: SocialAPI.getFavoriteList,
    // No hashes, or an empty list, sets the flag for all: remove() sends true and [],
    // remove(['a']) sends false and ['a'].
    remove: (hashes = []) => SocialAPI.removeFavorite('', hashes.length === 0, hashes),
    mark: marks.favouritedVideo,
  });

export const watchedVideos = (): VideoRecords =>
  new VideoRecords({
    noun: '播放记录',
    shows: 'history',
    rows: 'histories',
    fetch: SocialAPI.getHistoryList,
    remove: (hashes = []) => SocialAPI.removeHistory(hashes.length === 0, hashes),
  });
