/*
 * Pins down the wording of the access card in tables: the remaining time at the edges of its
 * units, the plan that is offered, and five texts for each of four kinds of viewer.
 */
import { expect, it } from 'vitest';
import { AIAccessInfo, AIMonthCardPlan, offeredPlan } from '@/domain/models/companion';
import { accessTexts, remainingText } from './access_texts';

it.each([
  [-5, '0分钟'],
  [30, '1分钟'],
  [3599, '59分钟'],
  [3600, '1小时'],
  [86399, '23小时'],
  [86400, '1天'],
])('%i seconds are %s', (seconds, text) => expect(remainingText(seconds)).toBe(text));

/**
 * The first is offered for its higher show_index, although the second is cheaper. Prices are in
 * hundredths: 2990 reads as ¥29.90.
 */
const plans = [
  AIMonthCardPlan.of({ id: 2, price: 2990, days: 30, show_index: 3 }),
  AIMonthCardPlan.of({ id: 7, price: 100, days: 1, show_index: 1 }),
];

it('offers the plan that stands first, the later one among equals', () => {
  expect(offeredPlan([...plans, AIMonthCardPlan.of({ id: 5, show_index: 3, price: 1 })])?.id).toBe(5);
  expect(offeredPlan([AIMonthCardPlan.of({ id: 5 })])).toBeUndefined();
});

// No trial_hours is given, so the 24H comes from what AIAccessInfo.of fills in. 90,000 seconds are
// a day and an hour, and only the day is told.
it.each([
  ['nobody', {}, ['MONTH CARD', '¥29.90', '30 天权益', '立即开通', '前往充值']],
  ['a newcomer', { can_start_trial: true }, ['NEW USER OFFER', '¥29.90', '一键开启试用', '开启免费试用', '前往充值']],
  [
    'somebody on trial',
    { has_access: true, access_type: 'free_trial', expire_time: 1, remaining_seconds: 7200 },
    ['FREE TRIAL', '24H', '剩余 2小时', '立即聊天', '立即购买'],
  ],
  [
    'a member',
    { has_access: true, access_type: 'month_card', expire_time: 1, remaining_seconds: 90_000 },
    ['PREMIUM PASS', '¥29.90', '剩余 1天', '立即聊天', undefined],
  ],
])('tells %s how things stand', (_, access, expected) => {
  const { badge, price, pill, primary, secondary } = accessTexts(AIAccessInfo.of(access), plans);
  expect([badge, price, pill, primary, secondary]).toEqual(expected);
});
