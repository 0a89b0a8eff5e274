import { FormatUtils } from '@/core/utils/format_utils';

const minute = 60;
const hour = 60 * minute;
const day = 24 * hour;

/** When something was said: "刚刚", "5分钟前", "09:05", "2天前", "3/7". Empty for 0. */
export function talkTime(seconds: number, now = Date.now()): string {
  if (seconds === 0) return '';
  const past = now / 1000 - seconds;
  if (past < minute) return '刚刚';
  if (past < hour) return `${Math.floor(past / minute)}分钟前`;
  if (past < day) return FormatUtils.formatClock(seconds * 1000);
  return past < 7 * day ? `${Math.floor(past / day)}天前` : dateOf(seconds);
}

/** "3/7 09:05"; nothing for a conversation in which nothing was said. */
export const beginOfTalk = (seconds: number): string =>
  seconds === 0 ? '' : `${dateOf(seconds)} ${FormatUtils.formatClock(seconds * 1000)}`;

function dateOf(seconds: number): string {
  const date = new Date(seconds * 1000);
  return `${date.getMonth() + 1}/${date.getDate()}`;
}
