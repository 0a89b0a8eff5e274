/*
 * Tests rewards from the typed amount to the payment, against a service started in process. The
 * tests share one client, one signed-in account and one log of requests, so later counts include
 * what earlier steps sent.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { CommunityAPI } from '@/core/services/api/api_community';
import { BlocObj } from '@/core/state/bloc_obj';
import { Thread, ThreadExtInfo } from '@/domain/models/community';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { payOnce } from '../paying/pay_once';
import { GiftDialog } from './gift_dialog';
import { rewardFen } from './reward';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  await signIn();
  // Gives the account money to pay the rewards of the last test with.
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 10_000 });
});
afterAll(() => client.close());

test('amounts are read digit by digit', () => {
  // "1.005" gives 101: 100 fen, and one more because its third decimal is at least 5. "0.004" gets
  // no such extra and stays 0, as do the empty text, the negative one and the letters.
  const cases = { '6.66': 666, '10.00': 1000, '0.005': 1, '0.004': 0, '1.005': 101, '': 0, '-1': 0, abc: 0 };
  // The text stands on both sides of the comparison so that a failure names the case it belongs
  // to.
  for (const [text, fen] of Object.entries(cases)) expect([text, rewardFen(text)]).toEqual([text, fen]);
});

test('nobody is asked how much to reward themselves with', async () => {
  const { id } = BlocObj.user.state.user!;
  GiftDialog.show(Thread.of({ id: 1, ext_info: ThreadExtInfo.of({ user_id: id }) }));
  expect(navigator.top?.name).not.toBe('gift');
  // The same post with another author's id does open the dialog, which shows that the first
  // refusal came from the id and not from the made-up post.
  GiftDialog.show(Thread.of({ id: 1, ext_info: ThreadExtInfo.of({ user_id: id + 1 }) }));
  expect(navigator.top?.name).toBe('gift');
  // Takes the dialog away again, so that it does not stay open for the next test.
  await navigator.back();
});

test('a reward whose answer is lost is found in the ledger, and never sent twice', async () => {
  const posts = (await CommunityAPI.getList(1, 0)).data!.list as { id: number }[];
  const reward = () => payOnce({ kind: 'reward', post: posts[0]!.id, sum: 666 });
  await client.door.rule({ path: '/community/reward', cut: true, times: 1 });
  expect((await reward())!.state).toBe('done');
  // One request, although its answer was cut: `done` was reached without paying a second time.
  expect(await client.door.requests('/community/reward')).toHaveLength(1);

  // A ledger that is refused holds nobody up.
  await client.door.rule({ path: '/income/income_order_list', status: 503, times: 9 });
  expect((await reward())!.state).toBe('done');
  // The count runs on from above: one request from the first reward, one from this. An equal
  // reward given later is thus a payment of its own.
  expect(await client.door.requests('/community/reward')).toHaveLength(2);
});
