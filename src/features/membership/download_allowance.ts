import { downloadsADay } from '@/core/services/daily_quotas';

/** What a member of this level may download, in words. */
export function downloadAllowance(level: number): string {
  const count = downloadsADay(level);
  return count === undefined ? '无限次数下载' : `每天${count}张下载券`;
}
