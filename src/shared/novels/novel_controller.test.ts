/*
 * Runs the chapter controller against a service in the same process and sets what that service
 * answers. The first test reads a chapter before and after its purchase and compares the viewer's
 * mark; the second takes unlock through a missing price, a refusal and a purchase made elsewhere.
 * Both share one client, and the second counts on the purchase request of the first.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { CommunityAPI } from '@/core/services/api/api_community';
import { UserAPI } from '@/core/services/api/api_user';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { ToastService } from '@/kit/toast/toast_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { novels } from '../../../service/content';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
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
  // A new controller each time has only the hash and must load the novel. Its state and the mark
  // are set in one go, so the mark can be read as soon as the novel is there.
  const read = async () => {
    const controller = new NovelController({ hash });
    await vi.waitFor(() => expect(controller.state.novel).toBeDefined());
    controller.dispose();
    return viewerMarks.get(marks.boughtThread(hash));
  };
  expect(await read()).toBeUndefined();
  await CommunityAPI.buy(hash);
  expect(await read()).toBe(true);
});

test('a chapter whose price can not be read is asked for again, and not sold without one', async () => {
  await signIn();
  const said = vi.spyOn(ToastService, 'error');
  // Locked and without an unlock_price, so unlock has to load again before it can ask.
  const post = { id: 7, hash: 'c7', content: '山脚下的灯', is_paid: '1', content_locked: true };
  await client.door.rule({ path: '/community/get', code: 1, data: { post } });
  const controller = new NovelController({ post });
  await controller.unlock();
  expect(said.mock.calls).toEqual([['暂时无法读取价格，请稍后再试']]);
  await client.door.rule({ path: '/community/get', code: 1, data: { post: { ...post, unlock_price: '90' } } });
  const asked = controller.unlock();
  await vi.waitFor(() => expect(navigator.top?.name).toBe('buy_novel'));
  expect(controller.state.novel).toMatchObject({ isPaid: true, priceFen: 90, displayPriceText: '0.90' });
  navigator.top!.close(false);
  await asked;

  // Bought on another phone while the question stands.
  const again = controller.unlock();
  await vi.waitFor(() => expect(navigator.top?.name).toBe('buy_novel'));
  // Changed only after the question has opened, so nothing but a reading after the yes can learn
  // of it.
  await client.door.rule({ path: '/community/get', code: 1, data: { post: { ...post, content_locked: false } } });
  navigator.top!.close(true);
  await again;
  expect(controller.state.novel?.contentLocked).toBe(false);
  // This one request is the purchase of the first test; neither the refusal nor the late yes has
  // added another.
  expect(await client.door.requests('/community/buy')).toHaveLength(1);
  controller.dispose();
});
