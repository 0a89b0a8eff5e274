/*
 * Checks the controller against a service started in the same process, without drawing a page.
 * Both tests need a film with a price above 0, since only such a film waits for its details before
 * permission is decided here. The client and the phone are set up once and shared, so each test
 * disposes its own controller.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { videosOf } from '../widgets/videos_of';
import { LongVideoPlayerController } from './long_video_player_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await UserAPI.getInfo();
});
afterAll(() => client.close());

test('a film that was bought on another page is offered no more', async () => {
  const film = videosOf((await VideoAPI.getTop30Days(0)).data).find(({ price }) => price > 0)!;
  const controller = new LongVideoPlayerController();
  await controller.initialize({ longVideoModel: film });
  // Code 2 is the offer to buy. The mark set next reaches the controller through its subscription,
  // and the code is 1 as soon as set returns.
  expect(controller.state.canPlay).toBe(2);
  viewerMarks.set(marks.boughtVideo(film.id), true);
  expect(controller.state.canPlay).toBe(1);
  controller.dispose();
});

test('what else there is to see does not wait until the service says whether a film was bought', async () => {
  const longVideoModel = videosOf((await VideoAPI.getTop30Days(0)).data).find(({ price }) => price > 0);
  // The details are held back for 20 seconds, so whatever shows up sooner did not wait for them.
  await client.door.rule({ path: '/video/ext_info', delay: 20_000 });
  const controller = new LongVideoPlayerController();
  // Not awaited: initialize would finish only after the delay.
  void controller.initialize({ longVideoModel });
  await vi.waitFor(() => expect(controller.state.recommendList?.length).toBeGreaterThan(0));
  // Still no film, because permission is decided after the details arrive.
  expect(controller.state.film).toBeUndefined();
  controller.dispose();
});
