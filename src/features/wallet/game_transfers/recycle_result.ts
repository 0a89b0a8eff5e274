/*
 * Turns the loosely typed answer about taking money back from all games into lines of text,
 * tolerating missing or malformed fields.
 */
import { isObject, type JsonObject, looseInt } from '@/domain/parse';
import { yuan } from '@/shared/money/money';

/**
 * Limits the reasons, not the count: five failures are counted as five, with three explained.
 */
const mostReasons = 3;

/** What came back from all games at once, platform by platform where one failed. */
export function recycleResult({ total_money, list }: JsonObject): string {
  const results = Array.isArray(list) ? list.filter(isObject) : [];
  const done = results.filter(({ status }) => status === 'success');
  const skipped = results.filter(({ status }) => status === 'skip');
  // Whatever is neither a success nor a skip counts as failed, a missing status included.
  const failed = results.filter((result) => !done.includes(result) && !skipped.includes(result));
  const lines = [
    `成功回收：¥${yuan(looseInt(total_money) ?? 0)}`,
    `成功平台：${done.length} 个`,
    `跳过平台：${skipped.length} 个`,
  ];
  if (failed.length > 0) lines.push(`失败平台：${failed.length} 个`);
  for (const { platform_name, platform_code, error } of failed.slice(0, mostReasons))
    lines.push(`${platform_name ?? platform_code ?? '未知平台'}：${error ?? '未知原因'}`);
  return lines.join('\n');
}
