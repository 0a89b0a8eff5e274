/*
 * Checks when leaving an account needs a confirmation: just where it has no phone number and is
 * not the device's own. The user state is real, while the dialog and the account comparison are
 * replaced by spies.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { AccountService } from './account_service';
import { mayLeaveAccount } from './may_leave_account';

/**
 * The person declines by default, which is why the third row expects false.
 */
const ask = vi.spyOn(KxDialog, 'ask').mockResolvedValue(false);
// Clears the counted calls but keeps the declining answer.
beforeEach(() => ask.mockClear());

test.each([
  ['of this device', '', false, true],
  ['with a phone number', '13900002468', true, true],
  ['that only its card brought here', '', true, false],
])('an account %s', async (_, phone, isElsewhere, mayGo) => {
  vi.spyOn(AccountService, 'hasOtherAccount').mockResolvedValue(isElsewhere);
  BlocObj.user.add(new UpdateUser(User.of({ id: 1, phone })));
  BlocObj.user.add(new UpdateUserLoginState(true));
  await Promise.resolve();
  expect(await mayLeaveAccount()).toBe(mayGo);
  expect(ask).toHaveBeenCalledTimes(mayGo ? 0 : 1);
});
