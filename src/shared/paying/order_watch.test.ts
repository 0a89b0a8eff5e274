import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { OrderAPI } from '@/core/services/api/api_order';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { OrderWatch } from './order_watch';

beforeEach(() => {
  vi.useFakeTimers();
  installPhone(createPhone());
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('an order that nobody has paid lapses; money that comes late still counts', async () => {
  const answer = { code: 1, data: { order: { pay_time: 0 } } };
  const ask = vi.spyOn(OrderAPI, 'getStatus').mockImplementation(async () => answer as never);
  const onPaid = vi.fn();
  const watch = new OrderWatch('1', onPaid, () => {});
  await vi.advanceTimersByTimeAsync(20_000);
  expect([ask.mock.calls.length, watch.state.hasLapsed]).toEqual([10, false]);
  await vi.advanceTimersByTimeAsync(30 * 60_000);
  expect(watch.state.hasLapsed).toBe(true);
  ask.mockClear();
  await vi.advanceTimersByTimeAsync(10 * 60_000);
  expect(ask).toHaveBeenCalledTimes(10);
  answer.data.order.pay_time = 1;
  await vi.advanceTimersByTimeAsync(60_000);
  expect(onPaid).toHaveBeenCalledOnce();
  watch.dispose();
});
