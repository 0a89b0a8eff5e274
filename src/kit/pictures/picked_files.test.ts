/*
 * Checks how long the copies of picked files stay, with one client and one simulated phone that
 * all the tests share. The tests pick files on a pushed page or write one directly, then count
 * what the directory for picked files lists. Each ends at zero, and the next one's counts rely on
 * that.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { host } from '@/platform/host';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { PickedFiles } from './picked_files';

let client: InProcess;
let phone: SimulatedPhone;
beforeAll(async () => {
  client = await startInProcess();
  phone = createPhone();
  installPhone(phone);
  installBlankPages();
  void navigator.push('/index');
});
afterAll(() => client.close());

const kept = async () => (await host.files.list('/temporary/picked')).length;

test('what was picked goes with the page that it was picked on', async () => {
  const page = navigator.push('/thread_edit');
  phone.pick([new File(['a'], 'a.png'), new File(['b'], 'b.png')]);
  const [first] = await PickedFiles.pictures({ many: true });
  expect(await kept()).toBe(2);
  await PickedFiles.forget(first!);
  expect(await kept()).toBe(1);
  navigator.top!.close();
  await page;
  // The removal hangs on the page's result and nobody awaits it, so the count is asked for until
  // it falls.
  await expect.poll(kept).toBe(0);
});

test('what is being sent stays until it has arrived, also when its page is closed', async () => {
  const page = navigator.push('/thread_edit');
  phone.pick([new File(['a'], 'a.png')]);
  await PickedFiles.pictures();
  let arrive = () => {};
  // The work runs at once inside the call, so `arrive` already holds the real `resolve` when it is
  // called below.
  const sending = PickedFiles.sending(() => new Promise<void>((resolve) => (arrive = resolve)));
  navigator.top!.close();
  await page;
  expect(await kept()).toBe(1);
  arrive();
  await sending;
  await expect.poll(kept).toBe(0);
});

test('a start removes what nobody came back for', async () => {
  await host.files.write('/temporary/picked/1/film.mp4', 'old');
  const [picked] = await host.files.list('/temporary/picked');
  const { timeOrigin } = performance;
  const startAt = async (value: number) => {
    // An own property hides the built-in value; it has to be configurable, or it could not be set
    // again.
    Object.defineProperty(performance, 'timeOrigin', { value, configurable: true });
    await PickedFiles.removeOld();
    Object.defineProperty(performance, 'timeOrigin', { value: timeOrigin, configurable: true });
  };
  // A start one second before the file was written: the file belongs to this run and stays.
  await startAt(picked!.modified - 1000);
  expect(await kept()).toBe(1);
  await startAt(picked!.modified + 1000);
  expect(await kept()).toBe(0);
});
