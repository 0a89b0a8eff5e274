import { VideoAPI } from '@/core/services/api/api_video';
import type { Matter } from '@/core/state/changes';
import { shortVideos, VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { type PageAnswer, PagedList } from '@/kit/paged/paged_list';

/** A video at its place in a feed. Feeds without an end bring a video back after a while, under another key. */
export interface ListedVideo {
  key: string;
  video: VideoModel;
}

type Load = (cursor: number | undefined) => Promise<PageAnswer<VideoModel, number>>;

/** The same video never comes back among so many. */
const apart = 4;

const videosOf = (answer: Parameters<typeof answerPage>[0]) =>
  answerPage(answer, 'list', VideoModel.fromJson, '视频加载失败');

/** Lists that end: a video stands in them once. */
const listed =
  (load: Load) =>
  async (cursor: number | undefined): Promise<PageAnswer<ListedVideo, number>> => {
    const page = await load(cursor);
    return 'failure' in page ? page : { ...page, items: page.items.map((video) => ({ key: video.hash, video })) };
  };

/** What the service recommends has no cursor: it goes on by itself, after these videos, for as long as it has anything. */
function recommendations(
  before: readonly VideoModel[] = [],
): (cursor: number | undefined) => Promise<PageAnswer<ListedVideo, number>> {
  const last = before.slice(-apart).map(({ hash }) => hash);
  let count = 0;
  return async (cursor) => {
    const page = videosOf(await VideoAPI.getList(shortVideos));
    if ('failure' in page) return page;
    const items = page.items.flatMap((video) => {
      if (last.includes(video.hash)) return [];
      last.push(video.hash);
      if (last.length > apart) last.shift();
      return [{ key: `${video.hash} ${++count}`, video }];
    });
    return { items, next: (cursor ?? 0) + 1 };
  };
}

const list = (
  load: (cursor: number | undefined) => Promise<PageAnswer<ListedVideo, number>>,
  shows?: readonly Matter[],
) => new PagedList<ListedVideo>({ load, key: ({ key }) => key, shows });

export const feedSources = {
  recommended: () => list(recommendations()),
  followed: () =>
    list(
      listed(async (cursor = 0) => videosOf(await VideoAPI.getFollow(false, cursor))),
      ['follows'],
    ),
};

/** Where a list of videos goes on once those that are at hand have been listed. */
export type Continuation =
  | { kind: 'recommended' }
  | { kind: 'search'; keyword: string; sort: string; lastId: number }
  | { kind: 'creator'; userId: number; lastId: number };

/** Begins with the videos that its opener had at hand. */
export function continuedList(given: readonly VideoModel[], on: Continuation): PagedList<ListedVideo> {
  if (on.kind === 'recommended') {
    const more = recommendations(given);
    return list(async (cursor) => {
      if (cursor !== undefined) return more(cursor);
      return { items: given.map((video) => ({ key: video.hash, video })), next: 1 };
    });
  }
  return list(
    listed(async (cursor) => {
      // Without a cursor nothing follows: asking without one would begin again.
      if (cursor === undefined) return { items: [...given], next: on.lastId };
      const answer =
        on.kind === 'search'
          ? await VideoAPI.search(on.keyword, on.sort, false, cursor)
          : await VideoAPI.getUserList(on.userId, false, cursor);
      return videosOf(answer);
    }),
  );
}
