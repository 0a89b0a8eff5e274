import { afterAll, beforeAll, expect, test } from 'vitest';
import { BlocObj } from '@/core/state/bloc_obj';
import { changes } from '@/core/state/changes';
import type { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { AccountService } from '@/shared/account/account_service';
import { handlers, streams } from '../../../../service/paths';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { UserSessionService } from '../user_session_service';
import { SocialAPI } from './api_social';
import { writes } from './writes';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await AccountService.enterDeviceAccount();
});
afterAll(() => client.close());

const counts = () => [changes.count(['follows']), changes.count(['money'])];

test('what was refused has changed nothing; what was done, or may have been, has', async () => {
  const [follows, money] = counts();
  await SocialAPI.addFollow(987_654);
  expect(counts()).toEqual([follows, money]);
  const [somebody] = (await SocialAPI.getFollowTopUsers()).data!.user as User[];
  await SocialAPI.addFollow(somebody!.id);
  expect(counts()).toEqual([follows! + 1, money]);
  await client.door.rule({ path: '/follow/remove', cut: true, times: 1 });
  await SocialAPI.removeFollow(somebody!.id);
  expect(counts()).toEqual([follows! + 2, money]);
});

test('money that came from elsewhere is noticed once, and a change is known to the account by itself', async () => {
  const [, money] = counts();
  await client.door.changeViewer({ add_money: 1_234_500 });
  await UserSessionService.refreshUserInfo();
  await UserSessionService.refreshUserInfo();
  expect(counts()[1]).toBe(money! + 1);
  const paid = await client.door.changeViewer({ add_money: -500 });
  changes.tell(['money']);
  await expect.poll(() => BlocObj.user.currentUser?.balance).toBe(paid.balance);
  expect(counts()[1]).toBe(money! + 2);
});

test('every line names a call that the service knows', async () => {
  expect(Object.keys(writes).filter((path) => !(path in handlers) && !(path in streams))).toEqual([]);
});
