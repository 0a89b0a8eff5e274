/*
 * Checks against a service started in process that an account without membership gets to the
 * editor for a new post. The set-up order matters: the service first, then the phone and blank
 * pages, then the user, who is fetched from that service.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { Errand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { writeThread } from './publishing';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  // Puts the fetched user into the shared state, from which the test reads `isVip`.
  BlocObj.user.add(new UpdateUser(User.fromJson((await UserAPI.getInfo()).data!.user)));
});
afterAll(() => client.close());

test('whom the service gives a post today may write one, member or not', async () => {
  // Guards the premise: with a member, the test would not show that the day's permission alone is
  // enough.
  expect(BlocObj.user.isVip).toBe(false);
  await writeThread(new Errand());
  // `writeThread` does not wait for its `push`, so this relies on the new page being on top as
  // soon as the call resolves.
  expect(navigator.top?.name).toBe('/thread_edit');
});
