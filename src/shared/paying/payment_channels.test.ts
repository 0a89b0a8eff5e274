/*
 * Checks which channels take a given sum and kind, and how channels are gathered into the choices
 * that a person sees.
 */
import { beforeEach, expect, test } from 'vitest';
import { CatalogCache } from '@/core/globals/catalog_cache';
import { OrderPayment } from '@/domain/models/order';
import { getPayment, paymentChoices } from './payment_channels';

const channel = (name: string, arg1 = '10000-20000', more: Partial<OrderPayment> = {}) =>
  OrderPayment.of({ name, arg1, arg3: 'pay', enable: true, ...more });

beforeEach(() => {
  // The last four entries each break one condition for an ordinary top-up: the form of the sums,
  // the switch, the kind and readable numbers.
  CatalogCache.orderPaymentList = [
    channel('range'),
    channel('single sums', '10000,20000,30000,', { arg4: 'webview' }),
    channel('no range', '20000'),
    channel('off', '10000-20000', { enable: false }),
    channel('plans', '10000-20000', { arg3: 'vip' }),
    channel('broken', 'a-b'),
  ];
});

test('a sum is paid through the channels that take it', () => {
  const names = (money: number) => getPayment(money, 'pay').map(({ name }) => name);
  // 20000 is the upper end of the range, which belongs to it, and also one of the single sums.
  expect(names(20000)).toEqual(['range', 'single sums']);
  expect(names(30000)).toEqual(['single sums']);
  expect(names(15000)).toEqual(['range']);
  // The list of single sums ends in a comma; the empty part after it must not pass for 0.
  expect(names(0)).toEqual([]);
  expect(getPayment(20000, 'vip').map(({ name }) => name)).toEqual(['plans']);
  expect(getPayment(20000, 'pay')[1]).toMatchObject({ arg3: 'pay', arg4: '' });
});

test('channels of one kind are one choice', () => {
  // '微信或支付宝' names two kinds and is counted under both, which makes three channels for the first
  // and two for the second.
  const names = ['人工支付', '微信一', '支付宝', '微信二', '优先通道', 'nxpay', '微信或支付宝', 'usdt', '数字货币'];
  expect(paymentChoices(names.map((name) => channel(name))).map((one) => [one.label, one.channels.length])).toEqual([
    ['优先通道', 1],
    ['微信', 3],
    ['支付宝', 2],
    ['人工支付', 1],
    ['nxpay', 1],
    ['usdt', 1],
    ['数字货币', 1],
  ]);
});
