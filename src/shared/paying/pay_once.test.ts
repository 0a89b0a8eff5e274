/*
 * Checks against an in-process service that an unsettled payment holds back the next one, and that
 * two payments of the same sum are not mistaken for each other. A reward is sent whose answer gets
 * lost, then a film is tried before and after the reward is settled.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { CommunityAPI } from '@/core/services/api/api_community';
import { VideoAPI } from '@/core/services/api/api_video';
import { Thread } from '@/domain/models/community';
import { VideoModel } from '@/domain/models/video';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { payOnce } from './pay_once';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  client.configure({ missions: { limit: 4000, patience: 1000 } });
  await client.restartHost();
  installPhone(createPhone());
  installBlankPages();
  await signIn();
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 1_000_000 });
});
afterAll(() => client.close());

test('a film of the same price does not pass for a reward that was lost', async () => {
  // Confirms each alert at once, as nobody is there to tap, and keeps the texts for the check
  // below.
  const told = vi.spyOn(KxDialog, 'alert').mockImplementation((_, { yesCallBack } = {}) => yesCallBack?.());
  const films = (await VideoAPI.getTop30Days(0)).data!.list as unknown[];
  const film = films.map(VideoModel.fromJson).find(({ price }) => price > 0)!;
  // The reward costs exactly as much as the film, so the sum alone can't tell which of them was
  // paid.
  const sum = film.ext_info.you_price;
  const wanted = { kind: 'film', hash: film.hash, title: film.title, sum } as const;
  const [post] = (await CommunityAPI.getHotList()).data!.list as object[];
  await client.door.rule({ path: '/community/reward', cut: true, status: 503, times: 1 });
  // Undefined, since the outcome is unclear and payOnce has already told the person so.
  expect(await payOnce({ kind: 'reward', post: Thread.fromApiPost(post).id, sum })).toBeUndefined();
  expect(await payOnce(wanted)).toMatchObject({ state: 'refused', reason: expect.stringContaining('正在确认') });
  // The reward is settled in the background; this waits up to 8 seconds for the alert that nothing
  // was taken. Only then may the film be paid.
  await vi.waitFor(() => expect(told.mock.calls.at(-1)![0]).toContain('打赏失败：网络中断，未扣款'), 8000);
  expect(await payOnce(wanted)).toMatchObject({ state: 'done' });
});
