/*
 * Drives the announcement service against an in-process server and a simulated phone whose clock
 * the tests set by hand. A test writes a rule for what the list endpoint answers, lets the service
 * load, and compares the ids it offers. The server lasts for the whole run, while phone, service,
 * rules and recorded requests start afresh before each test.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { AnnouncementService } from './announcement_service';

/**
 * Midday leaves room to add minutes without crossing into another date.
 */
const noon = new Date(2025, 2, 5, 12).getTime();
const day = 86_400_000;

let client: InProcess;
let phone: SimulatedPhone;
let service: AnnouncementService;
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
beforeEach(async () => {
  phone = createPhone();
  phone.setClock(noon);
  installPhone(phone);
  service = new AnnouncementService();
  await client.door.clearRules();
  await client.door.clearRequests();
});

/** One notice for each pair of a place to show it and a style, whose id says both. */
const announce = (...ids: number[]) =>
  client.door.rule({
    path: '/announcement/list',
    data: { 1: ids.map((id) => ({ id, display_type: Math.trunc(id / 10), display_style: id % 10 })) },
  });
const due = () => service.getSystemPopupAnnouncements().map(({ id }) => id);

test('notices pop up every time, once per entry or once a day, also after a restart', async () => {
  await announce(20, 21, 22, 25, 2, 12, 32);
  await service.init();
  // 12 and 32 stay out because types 1 and 3 do not pop up. Style 5 of notice 25 is not a known
  // one, so it counts as every time.
  expect(due()).toEqual([20, 21, 22, 25, 2]);
  for (const notice of service.getSystemPopupAnnouncements()) await service.markAsShown(notice);
  expect(due()).toEqual([20, 25]);

  // A new service has no marks of this entry but reads the stored daily ones: 21 is back, 22 and 2
  // are not.
  service = new AnnouncementService();
  await service.init();
  expect(due()).toEqual([20, 21, 25]);
  phone.setClock(noon + day);
  await service.init();
  expect(due()).toEqual([20, 21, 22, 25, 2]);
});

test('a strip shows what may stand in one', async () => {
  await announce(2, 12, 22, 32);
  await service.fetchAnnouncements();
  expect(service.getStripAnnouncements(1).map(({ id }) => id)).toEqual([2, 12]);
  expect(service.getGameBannerAnnouncements()).toEqual([]);
});

test('notices are used for five minutes, and for longer when no new ones come', async () => {
  const asked = async () => (await client.door.requests('/announcement/list')).length;
  await announce(20);
  await service.fetchAnnouncements();
  phone.setClock(noon + 298_000);
  await service.fetchAnnouncements();
  expect(await asked()).toBe(1);
  phone.setClock(noon + 301_000);
  // None of these answers is accepted, so the fetch time stays at noon and each round asks again:
  // one request plus three makes four.
  for (const rule of [{ code: 200, data: { 1: [] } }, { code: 1, data: 'none' }, { status: 502 }]) {
    await client.door.rule({ path: '/announcement/list', ...rule });
    await service.fetchAnnouncements();
  }
  expect(await asked()).toBe(4);
  expect(due()).toEqual([20]);
});
