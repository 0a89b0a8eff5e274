/*
 * Runs two controllers against an in-process server whose answers to chosen paths are cut off.
 * Binding a phone and saving a bank card must both end as successes, without an error toast. The
 * setup signs in once, and both halves of the test share that session.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { Entry } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { ToastService } from '@/kit/toast/toast_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { CashAddrController } from '../wallet/withdrawing/cash_addr_controller';
import { BindPhoneVerifyCodePageController } from './bind_phone_verify_code_page_controller';
import { PhoneCodes } from './phone_codes';

let client: InProcess;
beforeAll(async () => {
  // The fixed code lets the test enter 2468 without reading a message.
  client = await startInProcess({ settings: { fixedCode: '2468' } });
  installPhone(createPhone());
  installBlankPages();
  await signIn();
});
afterAll(() => client.close());

test('what succeeded is no failure when only its answer was lost', async () => {
  const succeeded = vi.spyOn(ToastService, 'success');
  const failed = vi.spyOn(ToastService, 'error');
  const phone = '13900000077';
  await client.door.rule({ path: '/user/binding_phone', cut: true });
  expect(await PhoneCodes.send(phone)).toBeUndefined();
  const binding = new BindPhoneVerifyCodePageController({ phone });
  // Four digits submit at once and enter returns no promise, so the test has to wait for the
  // toast.
  binding.enter('2468');
  await vi.waitFor(() => expect(succeeded).toHaveBeenCalledWith('手机号绑定成功'), 20_000);
  // The send began a pause of 60 seconds; 0 left shows that the code was marked as used.
  expect([BlocObj.user.currentUser?.phone, PhoneCodes.secondsLeft(phone)]).toEqual([phone, 0]);

  await client.door.rule({ path: '/user/set_payment', cut: true });
  const close = vi.fn();
  const bank = new CashAddrController({ close } as unknown as Entry);
  bank.set({ card: '6200000000001234567', bank: '云帆银行', code: 'YFB', holder: '演示' });
  await bank.submit();
  // The error spy is never reset, so the empty list covers the phone binding as well as the card.
  expect([close.mock.calls.length, failed.mock.calls]).toEqual([1, []]);
});
