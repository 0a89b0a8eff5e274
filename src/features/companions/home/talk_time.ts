const minute = 60;
const hour = 60 * minute;
const day = 24 * hour;

const two = (value: number) => String(value).padStart(2, '0');

/** When something was said: "刚刚", "5分钟前", "09:05", "2天前", "3/7". Empty for 0. */
export function talkTime(seconds: number, now = Date.now()): string {
  if (seconds === 0) return '';
  const past = now / 1000 - seconds;
  if (past < minute) return '刚刚';
  if (past < hour) return `${Math.floor(past / minute)}分钟前`;
  const date = new Date(seconds * 1000);
  if (past < day) return `${two(date.getHours())}:${two(date.getMinutes())}`;
  return past < 7 * day ? `${Math.floor(past / day)}天前` : `${date.getMonth() + 1}/${date.getDate()}`;
}
