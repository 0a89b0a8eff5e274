/*
 * Runs `doOnce` against a service and a host in the same process, with rules at the door that
 * delay, cut or refuse chosen requests. The cases cover answers that come in time, come late or
 * never come, and what the person is then told through dialogs. All tests share one client and one
 * account whose history keeps growing, so they compare with a count taken beforehand instead of
 * expecting fixed totals.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { GameAPI } from '@/core/services/api/api_game';
import { UserAPI } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import { ClearUser } from '@/core/state/user_bloc';
import { wait } from '@/core/utils/wait';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { host } from '@/platform/host';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { doOnce } from './once';
import { takeUpMissions } from './telling';

let client: InProcess;
/**
 * Confirms each alert at once, which lets `tellLate` settle the mission. A test that needs an
 * unread result has to replace this for one call.
 */
const told = vi.spyOn(KxDialog, 'alert').mockImplementation((_, { yesCallBack } = {}) => yesCallBack?.());
beforeAll(async () => {
  client = await startInProcess();
  // After 1000 ms `doOnce` stops holding its caller, so the delays of 1500 ms and more below
  // outlast it. The limit also paces the search: its pauses start at 4000 / 120, about 33 ms, and
  // grow to at most 400 ms.
  client.configure({ missions: { limit: 4000, patience: 1000 } });
  await client.restartHost();
  installPhone(createPhone());
  installBlankPages();
  await signIn();
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 1_000_000, phone: '13900002468' });
  await UserAPI.setPayment('6200000000001234567|云帆银行|YFB|演示');
});
afterEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
  // Forgets the calls but keeps the implementation that confirms.
  told.mockClear();
});
afterAll(() => client.close());

const path = '/user/withdrawal2';
/**
 * 35,000 fen is the ¥350.00 in the messages. Withdrawals of the same sum share a mark, so one that
 * is still under way blocks the next.
 */
const withdraw = (sum = 35_000) => doOnce({ kind: 'withdrawal', sum, payType: 'bank' });
const sent = async () => (await client.door.requests(path)).length;
/**
 * Counts the first page only, so a comparison with an earlier count needs room left on that page.
 */
const rows = async () => ((await UserAPI.getWithdrawalList(0, 'bank')).data!.orders as unknown[]).length;

test('two taps are one payment, and an answer that is lost is found in the list', async () => {
  // The first call adds its mark before it awaits anything, so the second finds it and returns
  // undefined without sending.
  const [first, second] = await Promise.all([withdraw(), withdraw()]);
  expect([first!.state, second, await sent()]).toEqual(['done', undefined, 1]);
  await client.door.rule({ path, cut: true, times: 1 });
  // The earlier withdrawal has the same sum; only an id above the noted newest row proves that
  // this one arrived. Found that way, it is done without an `answer`.
  expect([await withdraw(), await sent()]).toEqual([{ state: 'done' }, 2]);
});

test('a slow service is not paid twice, and its answer is told later', async () => {
  await client.door.rule({ path, delay: 2000, times: 1 });
  const slow = await withdraw();
  expect(slow).toMatchObject({ state: 'unclear', reason: expect.stringContaining('正在确认，请勿重复提交') });
  // The open mission carries the same mark, so this attempt stops before sending, and the count
  // below stays at 1.
  expect((await withdraw())!.state).toBe('unclear');
  await vi.waitFor(
    () => expect(told).toHaveBeenCalledWith('¥350.00 提现申请成功', expect.objectContaining({ title: '处理结果' })),
    5000,
  );
  expect(await sent()).toBe(1);
});

test('what never arrived is only called so once it can not arrive any more', async () => {
  const before = await rows();
  // With this status no row appears, whereas the plain cut above loses just the answer.
  await client.door.rule({ path, cut: true, status: 503, times: 1 });
  const began = Date.now();
  const lost = await withdraw();
  expect(lost!.state).toBe('unclear');
  await vi.waitFor(() => expect(told.mock.calls[0]![0]).toContain('网络中断，未扣款'), 8000);
  // A missing row counts as a refusal only when the time for arriving has run out; until then the
  // search goes on. The bound leaves 100 ms of tolerance below the limit.
  expect(Date.now() - began).toBeGreaterThan(3900);
  expect(await rows()).toBe(before);
  expect([(await withdraw())!.state, await rows()]).toEqual(['done', before + 1]);
});

test('a later page, and a later host, tell what has become of it', async () => {
  const before = await rows();
  await client.door.rule({ path, delay: 2500, times: 1 });
  expect((await withdraw())!.state).toBe('unclear');
  // The page that waited hears nothing more of this host.
  await client.restartHost();
  await takeUpMissions();
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce(), 8000);
  // One notice, one new row and one request: taking the mission up again must neither send nor
  // announce it twice.
  expect([told.mock.calls[0]![0], await rows(), await sent()]).toEqual(['¥350.00 提现申请成功', before + 1, 1]);
});

test('whoever was signed out meanwhile hears of it when they are back', async () => {
  await client.door.rule({ path, delay: 2000, times: 1 });
  const late = withdraw();
  // Signing out has to wait until the request has left, or there would be no mission to come back
  // to.
  await vi.waitFor(async () => expect(await sent()).toBe(1));
  BlocObj.user.add(new ClearUser());
  expect(await late).toMatchObject({ state: 'unclear' });
  // Patience has used up 1000 ms, so this reaches about 2500 ms, past the delay of 2000. The
  // silence checked next therefore does not come from an answer still on its way.
  await wait(1500);
  expect(told).not.toHaveBeenCalled();
  await signIn();
  await takeUpMissions();
  await vi.waitFor(() => expect(told.mock.calls[0]?.[0]).toBe('¥350.00 提现申请成功'), 5000);
});

test('a result counts as told once it has been read', async () => {
  // Leaves the alert unread once, so `tell` stays pending and the mission is not settled.
  told.mockImplementationOnce(() => {});
  await client.door.rule({ path, delay: 1500, times: 1 });
  await withdraw();
  await vi.waitFor(() => expect(told).toHaveBeenCalledOnce(), 5000);
  expect(told.mock.calls[0]![1]).toMatchObject({ dismissible: false });
  expect(await host.missions.open()).toHaveLength(1);
  told.mock.calls[0]![1]!.yesCallBack!();
  await vi.waitFor(async () => expect(await host.missions.open()).toEqual([]));
});

// Neither history gives a usable id, so `before` stays unset and a lost withdrawal can be neither
// confirmed nor ruled out.
test.each([
  ['is refused', { code: -1, error: '操作过于频繁' }],
  ['can not be read', { code: 1, data: { orders: [{ price: '三百五' }] } }],
])('a history that %s holds nothing up and proves nothing', async (_, answer) => {
  // An unclear end with a history is offered through this dialog, not through the alert that
  // `told` watches.
  const asked = vi.spyOn(KxDialog, 'showCustomDialog').mockResolvedValue();
  await client.door.rule({ path: '/user/withdrawal_list', ...answer });
  expect((await withdraw())!.state).toBe('done');
  await client.door.rule({ path, cut: true, times: 1 });
  expect((await withdraw())!.state).toBe('unclear');
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce(), 8000);
  expect(asked.mock.calls[0]![1]).toMatchObject({
    text: '¥350.00 提现申请：网络中断，无法确认是否成功，请先查看记录',
    yes: '查看记录',
  });
  asked.mockRestore();
});

test('what may stand further down than its list was known is not called undone', async () => {
  const asked = vi.spyOn(KxDialog, 'showCustomDialog').mockResolvedValue();
  const path = '/game/game_transfer_to_balance';
  const list = '/income/income_order_list';
  await GameAPI.balanceTransferToGame(5000, 'YF');
  // Refuses the list while the newest row is being noted, so `before` stays unset and a matching
  // row found later may be an older one.
  await client.door.rule({ path: list, code: -1 });
  await client.door.rule({ path, cut: true, times: 1 });
  expect((await doOnce({ kind: 'out of game', sum: 5000, platform: 'YF' }))!.state).toBe('unclear');
  await client.door.post('account', { guid: 'a'.repeat(32), transfers: 45 });
  // The list can be read again before the search ends, so the unclear result has to come from its
  // rows and not from the refusal.
  await client.door.clearRules();
  await vi.waitFor(() => expect(asked).toHaveBeenCalledOnce(), 8000);
  expect(asked.mock.calls[0]![1]!.text).toContain('无法确认是否成功');
  asked.mockRestore();
});
