/*
 * Checks the text `recycleResult` makes from an empty answer, from one with stray values among its
 * rows, and from one with many failures.
 */
import { expect, test } from 'vitest';
import { recycleResult } from './recycle_result';

test('what came back is told platform by platform', () => {
  const failed = (platform_name: string | undefined, error?: string) => ({ platform_name, error, status: 'failed' });
  // In the last case five rows fail, the one without a status included, yet three reasons follow;
  // '19.99' counts as 0.
  const cases: [object, string[]][] = [
    [{}, ['成功回收：¥0.00', '成功平台：0 个', '跳过平台：0 个']],
    [
      { total_money: 12345, list: [{ status: 'success' }, { status: 'success' }, { status: 'skip' }, null, 'x'] },
      ['成功回收：¥123.45', '成功平台：2 个', '跳过平台：1 个'],
    ],
    [
      { total_money: '19.99', list: [{}, failed('甲', '维护中'), failed('乙'), failed('丙'), failed('丁')] },
      [
        '成功回收：¥0.00',
        '成功平台：0 个',
        '跳过平台：0 个',
        '失败平台：5 个',
        '未知平台：未知原因',
        '甲：维护中',
        '乙：未知原因',
      ],
    ],
  ];
  for (const [data, lines] of cases) expect(recycleResult(data as never).split('\n')).toEqual(lines);
});
