/*
 * Checks the two rules of the profile controller that hang on time and on memory: the run of taps
 * that opens the content modes, and the phone request that comes up once. The clock belongs to a
 * test phone, so no test has to wait.
 */
import { beforeEach, expect, test } from 'vitest';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { ProfilePageController } from './my_page_controller';

const phone = createPhone();
beforeEach(() => installPhone(phone));

test('five taps, each within two seconds of the one before, open the content modes', () => {
  const controller = new ProfilePageController();
  const tapAt = (seconds: number) => {
    phone.setClock(seconds * 1000);
    return controller.handleModeTap();
  };
  // The counts run 1, 2, 3, 4; the gap of 2.1 s before 17.8 starts again at 1, and 25.4 is the
  // fifth of that second run.
  expect([10, 11.9, 13.8, 15.7, 17.8, 19.7, 21.6, 23.5, 25.4].map(tapAt)).toEqual([
    false,
    false,
    false,
    false,
    false,
    false,
    false,
    false,
    true,
  ]);
  // The completed run was cleared, so this tap counts as a first one although it follows closely.
  expect(tapAt(26)).toBe(false);
});

test('who has neither a phone number nor a membership is asked for one, once', async () => {
  BlocObj.user.add(new UpdateUser(User.of({ id: 7 })));
  await Promise.resolve();
  const asks = async () => {
    const controller = new ProfilePageController();
    await controller.initialize();
    return controller.state.asksForPhone;
  };
  // Each call makes a new controller; the second gets false because the check is remembered by the
  // module, not by the instance.
  expect([await asks(), await asks()]).toEqual([true, false]);
});
