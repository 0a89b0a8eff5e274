/*
 * Checks that a redeemed code leads to the success page even when the service does not say for how
 * many days. It runs the real controller against an in-process service, with only the page entry
 * mocked.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Entry } from '@/core/router/navigator';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { codeIn, RedeemController } from './redeem_controller';

let client: InProcess;
// The phone and the pages are installed before signing in, and all tests share this one session.
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  await signIn();
});
afterAll(() => client.close());

// Without days the message leaves the number out instead of showing an empty or zero count.
test.each([
  [{ days: 7 }, '恭喜您成功兑换：7天VIP权限'],
  [{}, '恭喜您成功兑换：VIP权限'],
])('a code that was taken is a success, whatever else the service says: %j', async (data, content) => {
  await client.door.rule({ path: '/gift/use', code: 1, data, times: 1 });
  const replace = vi.fn();
  // The cast suffices because redeem() uses nothing of the entry but replace.
  const page = new RedeemController({ replace } as unknown as Entry);
  page.type(codeIn('yun-fan 2025'));
  await page.redeem();
  expect(replace).toHaveBeenCalledWith('/success', expect.objectContaining({ content }));
});
