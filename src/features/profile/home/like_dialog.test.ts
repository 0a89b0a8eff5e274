import { expect, it } from 'vitest';
import { likesText, praiseFor } from './like_dialog';

it('tells likes and praises them', () => {
  const cases = [
    [99, '99', '继续加油'],
    [999, '999', '不错哦'],
    [1000, '1.0k', '真棒'],
    [9999, '10.0k', '真棒'],
    [10_000, '1.0万', '太厉害了'],
    [12_345, '1.2万', '太厉害了'],
  ] as const;
  for (const [likes, text, praise] of cases) {
    expect(likesText(likes)).toBe(text);
    expect(praiseFor(likes).text).toContain(praise);
  }
});
