/*
 * Turns play counts and times into the short texts on drama cards and rows.
 */
import { FormatUtils } from '@/core/utils/format_utils';

/** 9999 → "9999", 12345 → "1.2万" */
export const aiDramaFormatHeat = (heat: number): string =>
  heat < 10_000 ? String(heat) : `${(heat / 10_000).toFixed(1)}万`;

/** "今天 21:40", "03-07 21:40" or "2023-12-31"; empty without a time. */
export function aiDramaFormatTime(seconds: number, now = Date.now()): string {
  if (seconds < 1) return '';
  const time = new Date(seconds * 1000);
  const today = new Date(now);
  const clock = FormatUtils.formatClock(seconds * 1000);
  if (time.toDateString() === today.toDateString()) return `今天 ${clock}`;
  const day = FormatUtils.formatDay(seconds * 1000);
  // The day is written year first, so cutting five characters turns "2026-03-07" into "03-07".
  // Days of another year keep the year and lose the clock.
  return time.getFullYear() === today.getFullYear() ? `${day.slice(5)} ${clock}` : day;
}
