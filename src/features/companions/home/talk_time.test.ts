/*
 * Pins talkTime to one local moment, 12:05 on 17 March 2027, so that three hours earlier reads
 * 09:05.
 */
import { expect, it } from 'vitest';
import { talkTime } from './talk_time';

const now = new Date(2027, 2, 17, 12, 5).getTime();
const ago = (seconds: number) => now / 1000 - seconds;

it.each([
  [0, ''],
  [ago(-5), '刚刚'],
  [ago(90), '1分钟前'],
  [ago(3 * 3600), '09:05'],
  [ago(2 * 86_400), '2天前'],
  [ago(10 * 86_400), '3/7'],
])('%i was %s', (seconds, text) => expect(talkTime(seconds, now)).toBe(text));
