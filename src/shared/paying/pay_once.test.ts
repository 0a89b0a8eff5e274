import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { payByMark, payForMembership, payOnce } from './pay_once';
import { PaymentRecord } from './payment_record';

let client: InProcess;
const phone = createPhone();
beforeAll(async () => {
  client = await startInProcess();
  installPhone(phone);
  installBlankPages();
  await UserAPI.getInfo();
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 1_000_000 });
});
afterEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
});
afterAll(() => client.close());

/** Someone else's paid films, so that each test has its own. */
async function paidFilms(): Promise<{ hash: string; id: number }[]> {
  const { data } = await VideoAPI.getTop30Days(0);
  return (data!.list as { hash: string; id: number; price: number }[]).filter(({ price }) => price > 0);
}

async function purchase(place: number) {
  const { hash, id } = (await paidFilms())[place]!;
  return () =>
    payOnce({
      item: `video ${id}`,
      pay: () => VideoAPI.buy(hash),
      async hasPaid() {
        const { code, data } = await VideoAPI.getExtInfo(hash);
        return code === 1 ? (data!.ext_info as { is_buy: number }).is_buy === 1 : undefined;
      },
    });
}
const paid = async () => (await client.door.requests('/video/buy')).length;

test('two taps pay once', async () => {
  const buy = await purchase(0);
  const [first, second] = await Promise.all([buy(), buy()]);
  expect([first!.state, second, await paid()]).toEqual(['paid', undefined, 1]);
});

test('an answer that is lost after the money has moved is no failure', async () => {
  const buy = await purchase(1);
  await client.door.rule({ path: '/video/buy', cut: true, times: 1 });
  expect(await buy()).toEqual({ state: 'paid' });
});

test('while the service does not tell, nothing is sent again; once it tells, the purchase stands', async () => {
  const buy = await purchase(2);
  await client.door.rule({ path: '/video/buy', cut: true, times: 1 });
  await client.door.rule({ path: '/video/ext_info', status: 503 });
  for (const _ of ['the first try', 'the second']) expect((await buy())!.state).toBe('unclear');
  await client.door.clearRules();
  expect((await buy())!.state).toBe('paid');
  expect(await paid()).toBe(1);
});

test('another sum is not sent before the person knows what became of the first', async () => {
  const pay = vi.fn(async () => ({ code: -66, error: '网络异常' }));
  let hasMoved: boolean | undefined;
  const transfer = (sum: number) => payOnce({ item: 'transfer', sum, pay, hasPaid: async () => hasMoved });
  expect(await transfer(1000)).toMatchObject({ state: 'unclear' });
  hasMoved = true;
  expect(await transfer(5000)).toMatchObject({ state: 'unclear', reason: '刚才的 ¥10.00 已成功，这一笔没有提交' });
  expect(pay).toHaveBeenCalledTimes(1);
  expect(await transfer(5000)).toMatchObject({ state: 'paid' });
  expect(pay).toHaveBeenCalledTimes(2);
});

test('a request that never arrived may be sent again', async () => {
  const pay = vi.fn(async () => ({ code: -66, error: '网络异常' }));
  const call = { item: 'nothing', pay, hasPaid: async () => false };
  expect(await payOnce(call)).toMatchObject({ state: 'refused', reason: '网络异常，暂未扣款，请重试' });
  await payOnce(call);
  expect(pay).toHaveBeenCalledTimes(2);
});

test('a slow service that takes the money after all is asked before it is sent again', async () => {
  const pay = vi.fn(async () => ({ code: -66, error: '请求超时' }));
  let hasPaid = false;
  const call = { item: 'slow', pay, hasPaid: async () => hasPaid };
  expect((await payOnce(call))!.state).toBe('refused');
  hasPaid = true;
  expect((await payOnce(call))!.state).toBe('paid');
  expect(pay).toHaveBeenCalledTimes(1);
});

test('days of membership that were not paid do not come with time', async () => {
  const pay = vi.fn(async () => ({ code: -66, error: '网络异常' }));
  const call = { item: 'code of a week', pay };
  expect((await payForMembership(1, call))!.state).toBe('refused');
  phone.setClock(Date.now() + 86_400_000);
  await payForMembership(1, call);
  expect(pay).toHaveBeenCalledTimes(2);
});

test('a payment that the end of the client interrupted is asked for before it is sent again', async () => {
  const pay = vi.fn(async () => ({ code: 1 }));
  const send = (sum: number) => payByMark({ item: 'interrupted', sum, pay, mark: async () => 6 });
  const record = new PaymentRecord('interrupted');
  await record.write({ least: 6, sum: 500 });
  expect([await send(500), pay.mock.calls.length]).toEqual([{ state: 'paid' }, 0]);
  await record.write({ least: 6, sum: 500 });
  expect([(await send(300))!.state, pay.mock.calls.length]).toEqual(['unclear', 0]);
  // Its end is known now; a damaged record says nothing either.
  expect([(await send(300))!.state, pay.mock.calls.length]).toEqual(['paid', 1]);
  await record.write({ least: Number.NaN });
  await send(300);
  expect([pay.mock.calls.length, await record.read()]).toEqual([2, undefined]);
});
