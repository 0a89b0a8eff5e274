/*
 * Tests the short video feed from the mixing of advertisements to the retry after a lost
 * connection. One in-process service is started for the whole file, and the lists send their
 * requests to it. Through its door a test sets answers in advance and reads which requests
 * arrived. These records are cleared before each test, so an expectation about requests sees only
 * those of its own test.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { ShortVideoAd } from '@/domain/models/ad';
import { VideoModel } from '@/domain/models/video';
import { shortVideos } from '../../../../service/content';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { FeedController } from './feed_controller';
import { withAds } from './feed_items';
import { continuedList, feedSources } from './feed_sources';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
beforeEach(() => client.door.clearRequests());

/**
 * The parameters of the requests to one path, in the order in which the door reports them.
 */
const asked = async (path: string) => (await client.door.requests(path)).map(({ params }) => params);

test('an advertisement stands after every seventh video, in turn', () => {
  const videos = Array.from({ length: 22 }, (_, at) => ({ key: `v${at + 1}`, video: VideoModel.empty }));
  const ads = [ShortVideoAd.of({ id: 1 }), ShortVideoAd.of({ id: 2 })];
  const items = withAds(videos, ads);
  // The pair is wrapped in a second array because flatMap removes one level; without it, places
  // and ids would run together in one flat list.
  const slots = items.flatMap((item, at) => (item.kind === 'ad' ? [[at, item.ad.id]] : []));
  expect(slots).toEqual([
    [7, 1],
    [15, 2],
    [23, 1],
  ]);
  // Exactly seven videos already bring an advertisement at the very end, and without
  // advertisements the length stays as it was.
  expect(withAds(videos.slice(0, 7), ads).at(-1)).toMatchObject({ kind: 'ad' });
  expect(withAds(videos, [])).toHaveLength(22);
});

test('recommendations have no end: a video comes back under another key, never soon after itself', async () => {
  const list = feedSources.recommended();
  // Ten more than the service has, so the list can only reach it by repeating videos.
  const wanted = shortVideos.length + 10;
  while (list.state.items.length < wanted) expect(await list.loadMore()).toBe(true);
  const { items, ended } = list.state;
  expect(ended).toBe(false);
  expect(new Set(items.map(({ key }) => key)).size).toBe(items.length);
  const hashes = items.map(({ video }) => video.hash);
  expect(new Set(hashes).size).toBe(shortVideos.length);
  // Compares each video with up to four before it: place 6 with places 2 to 5, place 2 with 0 and
  // 1.
  for (const [at, hash] of hashes.entries()) expect(hashes.slice(Math.max(0, at - 4), at)).not.toContain(hash);
  expect(await asked('/video/list')).toContainEqual({ category: -1 });
});

test('a search goes on behind the videos that were at hand, and ends', async () => {
  const [first, second] = shortVideos.map(({ hash }) => VideoModel.of({ hash })) as [VideoModel, VideoModel];
  const list = continuedList([first, second], { kind: 'search', keyword: '', sort: 'play', lastId: 20 });
  await list.refresh();
  expect(list.state.items.map(({ video }) => video.hash)).toEqual([first.hash, second.hash]);
  while (!list.state.ended) await list.loadMore();
  // Builds the expected rest by hand: ordered by plays, without the first 20, which lastId says
  // were already passed. The two videos at hand are then taken out as well, since the list must
  // not bring them twice.
  const ranking = shortVideos.toSorted((a, b) => b.played - a.played).slice(20);
  const rest = ranking.map(({ hash }) => hash).filter((hash) => hash !== first.hash && hash !== second.hash);
  expect(list.state.items.slice(2).map(({ video }) => video.hash)).toEqual(rest);
  expect((await asked('/video/search'))[0]).toEqual({ keyword: '', sort: 'play', long: false, last_id: 20, limit: 10 });
});

test('the video that somebody opened is not recommended right after itself', async () => {
  // The answer contains the opened video "a" again, and the list is expected to drop it and append
  // only "b".
  await client.door.rule({ path: '/video/list', code: 1, data: { list: [{ hash: 'a' }, { hash: 'b' }] }, times: 1 });
  const list = continuedList([VideoModel.of({ hash: 'a' })], { kind: 'recommended' });
  await list.refresh();
  await list.loadMore();
  expect(list.state.items.map(({ video }) => video.hash)).toEqual(['a', 'b']);
});

test('a list that its opener had whole asks for nothing', async () => {
  const list = continuedList([VideoModel.of({ hash: 'a' })], { kind: 'creator', userId: 3, lastId: 0 });
  await list.refresh();
  await list.loadMore();
  expect(list.state).toMatchObject({ ended: true, failure: undefined });
  expect(await asked('/video/user')).toEqual([]);
});

test('a feed that opened during a loss begins by itself, and says so until then', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // Two requests are cut: the first load and the first retry. The second retry gets through.
  await client.door.rule({ path: '/video/list', cut: true, times: 2 });
  // There is no player here.
  vi.spyOn(SmartVideoPreloadService.instance, 'getPath').mockReturnValue(new Promise(() => {}));
  const list = feedSources.recommended();
  const feed = new FeedController(list);
  // Needed for the retries, because a feed that is not visible does not load when its timer runs
  // out.
  feed.setVisible(true);
  await list.refresh();
  const { failure } = list.state;
  expect(failure).toBeDefined();
  // Moves the clock by one pause, then expects a load under way with the old failure still
  // standing, and waits until that load is over.
  const tryAgain = async (after: number) => {
    vi.advanceTimersByTime(after);
    expect(list.state).toMatchObject({ loading: 'first', failure });
    await vi.waitFor(() => expect(list.state.loading).toBe('none'));
  };
  // The pause starts at 2000 and grows by half, 2000 * 1.5 = 3000, so the second retry begins only
  // after the longer wait.
  await tryAgain(2_000);
  await tryAgain(3_000);
  expect(feed.state.items.length).toBeGreaterThan(0);
  expect(list.state.failure).toBeUndefined();
  // Disposing also clears the timer for the next load, which happens before the real timers
  // return.
  feed.dispose();
  vi.useRealTimers();
});

test('a refusal is told in the service’s words', async () => {
  await client.door.rule({ path: '/video/follow', code: 500, error: '服务繁忙', times: 1 });
  const list = feedSources.followed();
  await list.refresh();
  // The list puts its own words in front and the error from the answer behind them.
  expect(list.state.failure).toBe('视频加载失败：服务繁忙');
});
