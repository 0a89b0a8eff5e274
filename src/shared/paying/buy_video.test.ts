/*
 * Drives buyVideo against a service started in the same process, with the question dialog replaced
 * by a spy that answers at once. One signed-in client with money is shared by the tests, so
 * purchases made in one still stand in the next. Rules set through `client.door` change what the
 * service answers about a film, and the assertions compare the prices asked with the requests that
 * reached the service.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { Errand } from '@/core/router/errand';
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { BlocObj } from '@/core/state/bloc_obj';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { User } from '@/domain/models/user';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { buyVideo } from './buy_video';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  await UserAPI.getInfo();
  await client.door.post('account', { guid: 'a'.repeat(32), add_money: 1_000_000 });
  // Read again after the money was added: the wallet check looks at this stored user first, and a
  // top-up question would go through the same `KxDialog.ask` that the tests count.
  BlocObj.user.add(new UpdateUser(User.fromJson((await UserAPI.getInfo()).data!.user)));
  BlocObj.user.add(new UpdateUserLoginState(true));
});
afterAll(() => client.close());

test('what was bought on another phone opens without a question, and the price asked is the present one', async () => {
  const { data } = await VideoAPI.getTop30Days(0);
  const [first, second] = (data!.list as unknown[]).map(VideoModel.fromJson).filter(({ price }) => price > 0);
  const ask = vi.spyOn(KxDialog, 'ask').mockResolvedValue(false);
  const onBought = vi.fn();
  // Bought past buyVideo, as another phone would do it. `first` was parsed before, so only a fresh
  // look at the service can tell that it is owned.
  await VideoAPI.buy(first!.hash);
  await buyVideo(new Errand(), first!, onBought);
  expect([onBought.mock.calls.length, ask.mock.calls.length]).toEqual([1, 0]);

  // The film as a page opened long ago might hold it, at 1 fen. The question must show the
  // service's price instead.
  const old = { ...second!, ext_info: { ...second!.ext_info, you_price: 1 } };
  await buyVideo(new Errand(), old, onBought);
  expect(ask.mock.calls[0]![0].text).toContain(`${second!.ext_info.you_price / 100}`);
  // The one request is the direct purchase above: the owned film needed none, and the question for
  // the second was declined.
  expect(await client.door.requests('/video/buy')).toHaveLength(1);
});

test('a price that can not be read is the full one, and without any nothing is sold', async () => {
  const { data } = await VideoAPI.getTop30Days(0);
  const film = (data!.list as unknown[])
    .map(VideoModel.fromJson)
    .find(({ price, ext_info }) => price > 0 && !ext_info.is_buy)!;
  const ask = vi.spyOn(KxDialog, 'ask').mockClear().mockResolvedValue(false);
  const said = vi.spyOn(ToastService, 'error');
  // A price of null is not above zero, so the sum falls back to the film's own price.
  await client.door.rule({ path: '/video/ext_info', code: 1, data: { ext_info: { you_price: null } } });
  const bare = { ...film, ext_info: VideoModelExtInfo.empty };
  await buyVideo(new Errand(), bare, () => {});
  expect(ask.mock.calls[0]![0].text).toContain(`是否支付${(film.price / 100).toFixed(2)}元`);
  // Without that price too the sum is 0, and buyVideo stops before the question: the count stays
  // at 1.
  await buyVideo(new Errand(), { ...bare, price: 0 }, () => {});
  expect([ask.mock.calls.length, said.mock.calls]).toEqual([1, [['暂时无法读取价格，请稍后再试']]]);
});

test('whoever agreed to a price that no longer holds is asked again, and nothing is taken before', async () => {
  const { data } = await VideoAPI.getTop30Days(0);
  const film = (data!.list as unknown[])
    .map(VideoModel.fromJson)
    .find(({ price, ext_info }) => price > 0 && !ext_info.is_buy)!;
  const costs = (you_price: number, delay = 0) =>
    client.door.rule({ path: '/video/ext_info', code: 1, data: { ext_info: { ...film.ext_info, you_price } }, delay });
  await costs(480);
  // Earlier purchases are in the same log, so the test compares with this count and not with zero.
  const paid = (await client.door.requests('/video/buy')).length;
  const ask = vi
    .spyOn(KxDialog, 'ask')
    .mockReset()
    .mockImplementationOnce(async () => {
      // The price changes from 480 to 600 while the question stands. The answer takes 1700 ms,
      // longer than the 1500 ms that the first look may take, so the check after the "yes" has to
      // wait for it and must not settle for the known price.
      await client.door.clearRules();
      await costs(600, 1700);
      return true;
    })
    .mockResolvedValue(false);
  await buyVideo(new Errand(), film, () => {});
  // 480 is agreed to, 600 is found, and the second question is declined, which ends the loop
  // unpaid.
  expect(ask.mock.calls.map(([{ text }]) => /付(.*)元/.exec(text!)![1])).toEqual(['4.80', '6.00']);
  expect(await client.door.requests('/video/buy')).toHaveLength(paid);
});
