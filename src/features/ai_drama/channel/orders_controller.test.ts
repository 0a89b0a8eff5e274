/*
 * Runs the controller against a service started in the same process and checks what happens when
 * modules get new ids. A refresh has to ask for the dramas of the new module while the open list
 * stays open.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { UserAPI } from '@/core/services/api/api_user';
import { AiDramaChannel } from '@/domain/models/ai_drama/channel';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { OrdersController } from './orders_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  await UserAPI.getInfo();
});
afterAll(() => client.close());

test('a refresh finds the modules that the service has put in the place of those before', async () => {
  const { data } = await AiDramaApiRepository.getChannelList();
  const channel = AiDramaChannel.parseList(data).find(({ isDefault }) => !isDefault)!;
  const controller = new OrdersController(channel, () => {});
  await controller.load();
  const [first] = controller.state.orders!;
  // A list's very first request skips the look at the modules. It has to be spent here, so that
  // the refresh after the rule is the one that learns of the change.
  expect(await first!.list.refresh()).toBe(true);

  // The open order keeps its type but gets the id 902, and another one is put before it.
  const list = [
    { id: 901, name: '最新', module_type: 3 },
    { id: 902, name: first!.label, module_type: first!.id },
  ];
  await client.door.rule({ path: '/ai_drama/channel/modules', code: 1, data: { list, has_more: false } });
  await first!.list.refresh();
  // The refresh asks under the old id first and again under the new one, so the last request is
  // the one that counts.
  const asked = (await client.door.requests('/ai_drama/module/dramas')).at(-1)!.params;
  expect(asked).toMatchObject({ module_id: 902 });
  // The list that was open stays open, at its new place.
  const { orders } = controller.state;
  expect(orders!.map(({ label }) => label)).toEqual(['最新', first!.label]);
  // toBe compares identity: it must be the same list object, not one with equal content.
  expect(orders![controller.position.index.value]!.list).toBe(first!.list);
  controller.dispose();
});
