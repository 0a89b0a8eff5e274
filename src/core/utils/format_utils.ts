import { md5 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

const pad = (value: number, length = 2) => String(value).padStart(length, '0');

/** A player that knows no duration yet says NaN. */
const wholeTime = (value: number) => (Number.isFinite(value) ? Math.max(0, Math.trunc(value)) : 0);

export const FormatUtils = {
  generateMD5: (text: string): string => bytesToHex(md5(utf8ToBytes(text))),

  /** 10000 → "10000", 15999 → "1.5万": cut, not rounded. */
  formatNum: (count: number): string => (count > 10000 ? `${Math.trunc(count / 1000) / 10}万` : String(count)),

  /** "01:05", "25:00:00" */
  formatDuration(seconds: number): string {
    const time = wholeTime(seconds);
    const hours = Math.trunc(time / 3600);
    const rest = `${pad(Math.trunc(time / 60) % 60)}:${pad(time % 60)}`;
    return hours > 0 ? `${hours}:${rest}` : rest;
  },

  /** How long ago it was: "刚刚", "5分钟前", "昨天", and after 30 days the date. */
  formatTime(secondsSinceEpoch: number, now = Date.now()): string {
    const past = now - secondsSinceEpoch * second;
    if (past < minute) return '刚刚';
    if (past < hour) return `${Math.trunc(past / minute)}分钟前`;
    if (past < day) return `${Math.trunc(past / hour)}小时前`;
    if (past < 2 * day) return '昨天';
    if (past < 30 * day) return `${Math.trunc(past / day)}天前`;
    return FormatUtils.formatDate(secondsSinceEpoch * second);
  },

  /** "2024-03-05" in local time */
  formatDay(milliseconds: number): string {
    const date = new Date(milliseconds);
    return `${date.getFullYear()}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`;
  },

  /** "08:07" in local time */
  formatClock(milliseconds: number): string {
    const date = new Date(milliseconds);
    return `${pad(date.getHours())}:${pad(date.getMinutes())}`;
  },

  /** "2024-03-05 08:07" in local time */
  formatDate: (milliseconds: number): string =>
    `${FormatUtils.formatDay(milliseconds)} ${FormatUtils.formatClock(milliseconds)}`,

  /** "1天1小时1分钟1秒" */
  formatDateTimeDifference(milliseconds: number): string {
    // Rounded first: otherwise the last half second of a minute reads "60秒".
    const time = Math.round(milliseconds / second) * second;
    const units: [number, string][] = [
      [Math.floor(time / day), '天'],
      [Math.floor((time % day) / hour), '小时'],
      [Math.floor((time % hour) / minute), '分钟'],
      [(time % minute) / second, '秒'],
    ];
    return units.map(([count, unit]) => (count > 0 ? `${count}${unit}` : '')).join('');
  },

  /** "1.5MB" */
  formatFileSize(bytes: number): string {
    const units = ['B', 'KB', 'MB', 'G'];
    let size = bytes;
    let unit = 0;
    for (; size > 1024 && unit < units.length - 1; unit++) size /= 1024;
    return `${size.toFixed(1)}${units[unit]}`;
  },

  /** Cuts a preview without leaving half an emoji, neither of a "[微笑]" code nor of a character. */
  subEmojiText(text: string, maxLength: number): string {
    const cut = text.length > maxLength ? text.slice(0, maxLength).replace(/[\uD800-\uDBFF]$/, '') : text;
    return cut.length >= 6 && cut.slice(-4).includes('[') ? cut.slice(0, cut.lastIndexOf('[')) : cut;
  },

  /** The same for a text that may be short enough to stay as it is. */
  previewOf: (text: string, maxLength: number): string =>
    text.length > maxLength ? FormatUtils.subEmojiText(text, maxLength) : text,
};
