/*
 * Checks both sides of the 1000 threshold, plus 99 and 10,000.
 */
import { expect, it } from 'vitest';
import { praiseFor } from './like_dialog';

it.each([
  [99, '继续加油'],
  [999, '不错哦'],
  [1000, '真棒'],
  [10_000, '太厉害了'],
])('praises %d likes', (likes, praise) => expect(praiseFor(likes).text).toContain(praise));
