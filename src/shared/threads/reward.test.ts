import { afterAll, beforeAll, expect, test } from 'vitest';
import { CommunityAPI } from '@/core/services/api/api_community';
import { UserAPI } from '@/core/services/api/api_user';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { reward, rewardFen } from './reward';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  BlocObj.user.add(new UpdateUser(User.fromJson((await UserAPI.getInfo()).data!.user)));
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 10_000 });
});
afterAll(() => client.close());

test('amounts are read digit by digit', () => {
  const cases = { '6.66': 666, '10.00': 1000, '0.005': 1, '0.004': 0, '1.005': 101, '': 0, '-1': 0, abc: 0 };
  for (const [text, fen] of Object.entries(cases)) expect([text, rewardFen(text)]).toEqual([text, fen]);
});

test('a reward whose answer is lost is found among the comments, and never sent twice', async () => {
  const posts = (await CommunityAPI.getList(1, 0)).data!.list as { id: number; hash: string }[];
  const { id, hash } = posts[0]!;
  await client.door.rule({ path: '/community/reward', cut: true, times: 1 });
  expect((await reward(id, hash, 666))!.state).toBe('paid');
  expect(await client.door.requests('/community/reward')).toHaveLength(1);

  await client.door.rule({ path: '/community/comment_get', status: 503, times: 9 });
  expect((await reward(id, hash, 666))!.state).toBe('refused');
  expect(await client.door.requests('/community/reward')).toHaveLength(1);
});
