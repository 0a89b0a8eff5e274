/*
 * Takes an offered update from the button to the installer, with a service started in process and
 * a simulated phone. The service is started once for the whole run, while its rules, the phone and
 * the list of installer calls are renewed before each test. Tests post a release, call `act()` as
 * the dialog's button would, then compare the controller's step with the files, the installer
 * calls and what the phone recorded.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { host } from '@/platform/host';
import { createPhone, type SimulatedPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { removePackages } from './packages';
import { UpdateController } from './update_controller';

let client: InProcess;
let phone: SimulatedPhone;
let installed: unknown[];
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
beforeEach(async () => {
  await client.door.clearRules();
  installed = [];
  // The answer must not be empty: the controller reads an empty one as `refused`, any other text
  // as `started`.
  const installApk = (args: unknown) => {
    installed.push(args);
    return 'ok';
  };
  // The component's name has to be the channel that the controller asks for, or `installed` stays
  // empty.
  phone = createPhone({ components: { 'com.lumacast.android/install': () => ({ installApk }) } });
  phone.setPermission('install', 'granted');
  installPhone(phone);
});

const path = '/build/lumacast/2.0.0/update_0.apk';
/**
 * Where `packageOf('2.0.0')` puts the download; both must change together.
 */
const file = '/external/update_2.0.0.apk';
const offer = (address = client.service + path) => new UpdateController({ version: '2.0.0', log: '更快', address });

test('a package of our own goes to the installer; the download shows how far it is', async () => {
  await client.door.post('release', { version: '2.0.0' });
  const update = offer();
  const seen: number[] = [];
  update.subscribe(() => seen.push(update.state.progress));
  // The second call comes while the step is still `offered`, since `loading` is set after an
  // await. The controller's busy flag alone holds it back; without it the installer would be
  // called twice.
  await Promise.all([update.act(), update.act()]);
  expect(update.state).toEqual({ step: 'started', message: '', progress: 1 });
  expect(installed).toEqual([{ apkPath: file }]);
  // Equal neighbours are allowed, as a change of step may notify without moving the progress.
  expect(seen).toEqual(seen.toSorted((a, b) => a - b));
  expect(seen.some((progress) => progress > 0 && progress < 1)).toBe(true);
});

// All three end in the catch of the download: redirects are not followed, so a 302 is just another
// status that is not 200.
test.each([
  ['behind a redirect', {}, path, { status: 302 }],
  ['that is not there', {}, path, { status: 404 }],
  ['that breaks off', {}, path, { cut: true }],
])('a package %s is not installed and leaves nothing behind', async (_, release, from, rule) => {
  await client.door.post('release', { version: '2.0.0', ...release });
  if (Object.keys(rule).length > 0) await client.door.rule({ path, ...rule });
  // An older package under the same name must go before the request, or a failed download would
  // leave it lying there.
  await host.files.write(file, 'the package before');
  const update = offer(client.service + from);
  await update.act();
  expect(update.state).toMatchObject({ step: 'failed', message: '更新包下载失败' });
  expect(await host.files.stat(file)).toBeNull();
  expect(installed).toEqual([]);
  // After a failure the same button opens the address in the browser instead of loading again.
  await update.act();
  expect(phone.record.at(-1)).toMatchObject({ kind: 'open_outside', value: client.service + from });
});

// One row breaks the certificate, the other the package name; the controller wants both to match.
test.each([
  ['signed by somebody else', { foreign: true }, path],
  ['of another application', {}, path.replace('lumacast', 'other')],
])('a package %s is removed, and nobody is sent to its address', async (_, release, from) => {
  await client.door.post('release', { version: '2.0.0', ...release });
  const update = offer(client.service + from);
  await update.act();
  expect(update.state.step).toBe('foreign');
  expect([await host.files.stat(file), installed]).toEqual([null, []]);
  // From `foreign` the button loads anew and meets the same package, so the step is the same
  // again. The browser would fetch that very package, so it must not be opened.
  await update.act();
  expect(update.state.step).toBe('foreign');
  expect(phone.record.some(({ kind }) => kind === 'open_outside')).toBe(false);
});

test('packages of earlier updates go with the next download, and with a start after the installation', async () => {
  const names = async () => (await host.files.list('/external')).map(({ name }) => name).sort();
  const keep = async (...versions: string[]) => {
    for (const version of versions) await host.files.write(`/external/update_${version}.apk`, 'a package');
  };
  await keep('1.9.0', '2.0.0', '2.1.0');
  // With 2.0.0 installed, 1.9.0 and 2.0.0 are caught up with and go; 2.1.0 is still ahead and
  // stays.
  await removePackages('2.0.0');
  expect(await names()).toEqual(['update_2.1.0.apk']);
  await keep('1.9.0');
  await client.door.post('release', { version: '2.0.0' });
  // A download clears every package first, whatever its version, so 2.1.0 goes too.
  await offer().act();
  expect(await names()).toEqual(['update_2.0.0.apk']);
});

test('who refuses the installer can still load the package by hand', async () => {
  await client.door.post('release', { version: '2.0.0' });
  phone.setPermission('install', 'permanently_denied');
  const update = offer();
  await update.act();
  expect(update.state.step).toBe('refused');
  expect(phone.record).toContainEqual(expect.objectContaining({ kind: 'open_settings' }));
});

// 28 and 29 lie on both sides of the level from which the storage permission is no longer asked
// for. Below it the controller returns before it sets a step, so the offer stands and can be tried
// again.
test.each([
  [28, 'offered'],
  [29, 'started'],
])('without the right to store files a phone of level %i ends at "%s"', async (sdkLevel, step) => {
  await client.door.post('release', { version: '2.0.0' });
  phone.setPermission('storage', 'permanently_denied');
  const { information } = host.system;
  host.system.information = async () => ({ ...(await information()), sdkLevel });
  const before = navigator.stack.length;
  const update = offer();
  await update.act();
  // Put back before the expectations, so that one that fails does not leave the changed level to
  // later tests.
  host.system.information = information;
  expect(update.state.step).toBe(step);
  // The stack outlives a single test, so just what was opened since `before` counts.
  expect(navigator.stack.slice(before).map(({ name }) => name)).toEqual(step === 'offered' ? ['alert'] : []);
});
