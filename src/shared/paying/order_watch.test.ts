/*
 * Runs OrderWatch on fake timers against a scripted order status, to pin down how often it asks
 * and what makes it stop.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrderAPI } from '@/core/services/api/api_order';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { OrderWatch } from './order_watch';

beforeEach(() => {
  vi.useFakeTimers();
  // Needed before a watch is built, which reads the phone's clock and lifecycle at once.
  installPhone(createPhone());
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('an order that nobody has paid lapses; money that comes late still counts', async () => {
  // The spy hands out this same object each time, so changing `pay_time` later changes the next
  // answer.
  const answer = { code: 1, data: { order: { pay_time: 0 } } };
  const ask = vi.spyOn(OrderAPI, 'getStatus').mockImplementation(async () => answer as never);
  const onPaid = vi.fn();
  const watch = new OrderWatch('1', onPaid, () => {});
  await vi.advanceTimersByTimeAsync(20_000);
  // One question every 2 seconds makes 10 in 20.
  expect([ask.mock.calls.length, watch.state.hasLapsed]).toEqual([10, false]);
  await vi.advanceTimersByTimeAsync(30 * 60_000);
  expect(watch.state.hasLapsed).toBe(true);
  ask.mockClear();
  await vi.advanceTimersByTimeAsync(10 * 60_000);
  // After the lapse it asks once a minute: 10 questions in 10 minutes.
  expect(ask).toHaveBeenCalledTimes(10);
  answer.data.order.pay_time = 1;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onPaid).toHaveBeenCalledOnce();
  watch.dispose();
});

test('a refused question is asked again; only an order that is gone ends', async () => {
  const answers = [
    { code: -2, error: '操作过于频繁' },
    { code: 500, error: '系统繁忙' },
    { code: 402, error: '订单已取消' },
  ];
  vi.spyOn(OrderAPI, 'getStatus').mockImplementation(async () => answers.shift() as never);
  const onGivenUp = vi.fn();
  const watch = new OrderWatch('1', () => {}, onGivenUp);
  // Questions at 2 and 4 seconds use up the first two refusals. The third, at 6 seconds, meets
  // code 402, which is final.
  await vi.advanceTimersByTimeAsync(4000);
  expect([answers.length, onGivenUp.mock.calls.length]).toEqual([1, 0]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(onGivenUp.mock.calls).toEqual([['订单已取消']]);
  watch.dispose();
});
