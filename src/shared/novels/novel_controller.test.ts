import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { CommunityAPI } from '@/core/services/api/api_community';
import { UserAPI } from '@/core/services/api/api_user';
import { viewerMarks } from '@/core/state/viewer_marks';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { novels } from '../../../service/content';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { NovelController } from './novel_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await UserAPI.getInfo();
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 10_000 });
});
afterAll(() => client.close());

test('lists learn of a chapter that was bought', async () => {
  const { hash } = novels.find(({ price }) => price > 0)!;
  const read = async () => {
    const controller = new NovelController({ hash });
    await vi.waitFor(() => expect(controller.state.novel).toBeDefined());
    controller.dispose();
    return viewerMarks.get(`bought thread ${hash}`);
  };
  expect(await read()).toBeUndefined();
  await CommunityAPI.buy(hash);
  expect(await read()).toBe(true);
});
