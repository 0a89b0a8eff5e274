/*
 * Checks, against a service running in the same process, that a successful answer without a usable
 * person ends as a failure. The client must be started before the phone is installed and the first
 * request is made.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { UserAPI } from '@/core/services/api/api_user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { UserIndexController } from './user_index_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await UserAPI.getInfo();
});
afterAll(() => client.close());

test.each([{}, { user: {} }, { user: { id: 0, username: '无名' } }])(
  'an answer that names nobody says so: %j',
  async (data) => {
    await client.door.rule({ path: '/user/user_ext_info', code: 1, data });
    // Only an id is given, so nobody is shown yet; with a person in the state, `load` would raise
    // a toast and leave `failure` undefined.
    const controller = new UserIndexController({ user_id: 12 });
    await controller.load();
    expect(controller.state).toMatchObject({ user: undefined, failure: '用户信息加载失败' });
    controller.dispose();
  },
);
