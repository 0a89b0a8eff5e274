/*
 * Checks how the tag list and the module list page, end and fail, against an in-process client
 * whose `door` answers requests by rules. The client is started once for all tests, while the
 * rules are cleared before each one. The first three tests set rules, drive a `PagedList` with
 * `refresh` or `loadMore` and look at its state; the last checks `countLabel` alone.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { ChannelController } from './channel_controller';
import { countLabel } from './module_videos_controller';
import { TagVideosController } from './tag_videos_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
});
beforeEach(() => client.door.clearRules());
afterAll(() => client.close());

const path = '/channel/module/video';
/**
 * Ids run on from `from`. The default of 20 is a full batch for the controller, so such an answer
 * does not end the list by its length.
 */
const batch = (from: number, count = 20) => ({
  path,
  code: 1,
  data: { list: Array.from({ length: count }, (_, at) => ({ id: from + at, title: String(from + at) })) },
});

test('a list without a cursor ends when nothing new comes', async () => {
  const { videos } = new TagVideosController(1, '海', () => {});
  await client.door.rule(batch(1));
  await videos.refresh();
  await client.door.rule(batch(11));
  // Once more of what is there is no end yet.
  await client.door.rule({ ...batch(1), times: 1 });
  // This one call meets videos 1 to 20 again and goes on to 11 to 30, whose ten new ones make 30.
  await videos.loadMore();
  expect(videos.state).toMatchObject({ ended: false, items: { length: 30 } });
  // Now just 11 to 30 is left to come, which adds nothing, and the list ends.
  await videos.loadMore();
  expect(videos.state).toMatchObject({ ended: true, items: { length: 30 } });
  // With 19 videos the batch is short, so the refresh ends the list at once.
  await client.door.rule(batch(100, 19));
  await videos.refresh();
  expect(videos.state).toMatchObject({ ended: true, items: { length: 19 } });
});

test('floors without videos do not end a channel', async () => {
  const category = { id: 1, tabName: '推荐', tags: [], refChannelId: 1, isSystemDefault: true };
  const { modules } = new ChannelController(category);
  // The newest rule counts.
  for (const [id, videos] of [
    [3, [{ id: 1, title: '海' }]],
    [2, []],
    [1, [{ id: 2, title: '山' }]],
  ] as const) {
    // Set in reverse, the answers arrive as floors 1, 2 and 3, and `has_more` is false for 3
    // alone.
    const data = { channel: { id: 1 }, list: [{ id, name: '楼层', videos }], has_more: id < 3 };
    await client.door.rule({ path: '/channel/modules', code: 1, data, times: 1 });
  }
  await modules.refresh();
  // One call has to step over floor 2, which has no videos, and reach floor 3.
  await modules.loadMore();
  expect(modules.state).toMatchObject({ ended: true, items: [{ id: 1 }, { id: 3 }] });
});

test('a list that was taken down leads back, one that fails says why', async () => {
  const onRemoved = vi.fn();
  const { videos } = new TagVideosController(1, '海', onRemoved);
  await client.door.rule({ path, code: -2, error: '服务器繁忙' });
  await videos.refresh();
  expect(videos.state.failure).toBe('视频加载失败：服务器繁忙');
  expect(onRemoved).not.toHaveBeenCalled();
  // This is `takenDown`; a refresh counts as a first load, so the callback runs.
  await client.door.rule({ path, code: -4 });
  await videos.refresh();
  expect(onRemoved).toHaveBeenCalledOnce();
});

test.each([
  [true, 0, 0, ''],
  [true, 20, 0, '已加载 20 部'],
  [false, 31, 0, '共 31 部'],
  [true, 20, 58, '共 58 部'],
])('more to come: %s, %i loaded, %i in all: "%s"', (hasMore, loaded, total, label) => {
  expect(countLabel(hasMore, loaded, total)).toBe(label);
});
