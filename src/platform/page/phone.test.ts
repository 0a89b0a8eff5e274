import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { host, installHost } from '../host';
import { createHost, type RunningHost } from '../host/create_host';
import { nativeComponents } from './native_components';
import { createPhone } from './phone';

let data: string;
let running: RunningHost;

// A new directory and host for each test, so files written by one are not met by the next.
beforeEach(async () => {
  data = await mkdtemp(join(tmpdir(), 'lumacast-'));
  running = createHost({ data });
  installHost(running.modules);
});

afterEach(async () => {
  // The host is closed before the directory under it is removed.
  await running.close();
  await rm(data, { recursive: true });
});

test('it leaves and returns through every state on the way', () => {
  const phone = createPhone();
  const seen: string[] = [];
  phone.lifecycle.subscribe(() => seen.push(phone.lifecycle.value));
  phone.moveTo('paused');
  phone.moveTo('resumed');
  // Paused lies three steps from resumed, and each step notifies: three values out, three back.
  expect(seen).toEqual(['inactive', 'hidden', 'paused', 'hidden', 'inactive', 'resumed']);
});

test('it turns when the client no longer allows how it is held', () => {
  const phone = createPhone();
  phone.allowOrientations(['landscape']);
  expect(phone.orientation.value).toBe('landscape');
  // The turn aims at portrait, which is not allowed, so nothing changes.
  phone.turn();
  expect(phone.orientation.value).toBe('landscape');
  phone.allowOrientations(['portrait', 'landscape']);
  // Allowing both ways turns nothing by itself here, because `hold` was never called.
  expect(phone.orientation.value).toBe('landscape');
  phone.turn();
  expect(phone.orientation.value).toBe('portrait');
});

test('a second refusal of a permission is final until the settings change it', async () => {
  const phone = createPhone();
  // Without this the question would be answered with the default, which is granted.
  phone.attended = true;
  const refuse = async () => {
    const answer = phone.permission('camera');
    // The question already stands here, as the phone asks before its first await. The third call
    // finds a final answer and asks nothing, hence the optional access.
    phone.questions.value[0]?.dismiss();
    return answer;
  };
  expect([await refuse(), await refuse(), await refuse()]).toEqual([
    'denied',
    'permanently_denied',
    'permanently_denied',
  ]);
  phone.setPermission('camera', 'granted');
  expect(await phone.permission('camera')).toBe('granted');
});

test('two taps on a camera button ask one question and open one camera', async () => {
  const phone = createPhone();
  phone.attended = true;
  const kinds = () => phone.questions.value.map(({ kind }) => kind);
  const answer = (value: unknown) => phone.questions.value[0]!.answer(value as never);
  const rights = [phone.permission('camera'), phone.permission('camera')];
  // Both calls wait for the one question, since the phone keeps the running request by permission
  // name.
  expect(kinds()).toEqual(['permission']);
  answer('granted');
  expect(await Promise.all(rights)).toEqual(['granted', 'granted']);
  const films = [phone.pickVideo({ source: 'camera' }), phone.pickVideo({ source: 'camera' })];
  // The camera question comes only after the permission has been awaited. The second call finds a
  // picker open and gets null without asking.
  await vi.waitFor(() => expect(kinds()).toEqual(['camera']));
  answer(null);
  expect(await Promise.all(films)).toEqual([null, null]);
});

test('picked files lie on the phone under names that cannot lead elsewhere', async () => {
  const phone = createPhone();
  phone.pick([
    new File(['一'], '../../小猫 1.png', { type: 'image/png' }),
    new File(['二'], '.png', { type: 'image/png' }),
  ]);
  // Picks are queued: the pictures go to pickPictures, and this null to the pickVideo at the end.
  phone.pick(null);
  const [first, second] = await phone.pickPictures({ many: true });
  // Slashes and the space become underscores, then leading dots go: `../../` leaves `_.._` before
  // the name.
  expect(first!.path).toMatch(/^\/temporary\/picked\/[\w-]+\/_\.\._小猫_1\.png$/);
  expect(await host.files.readText(first!.path)).toBe('一');
  expect(await host.files.readText(second!.path)).toBe('二');
  expect(await phone.pickVideo()).toBeNull();
});

test('a name may be as long as names can be, and only what fits takes a place', async () => {
  const phone = createPhone();
  // 82 characters of three bytes and four of one make 250 bytes, just under the 255 a name may
  // have. The stored path keeps the last 50 characters: 46 and the extension.
  const long = new File(['一'], `${'猫'.repeat(82)}.png`, { type: 'image/png' });
  phone.pick([new File(['GIF'], 'a.gif', { type: 'image/gif' }), long, long, long]);
  const onTooMany = vi.fn();
  const fits = ({ type }: { type: string }) => type !== 'image/gif';
  // The GIF is filtered out before counting, so two long files are stored and the third sets off
  // onTooMany, which ends the loop.
  const picked = await phone.pickPictures({ many: true, limit: 2, fits, onTooMany });
  expect(picked.map(({ name }) => name)).toEqual([long.name, long.name]);
  expect(picked[0]!.path).toMatch(/猫\.png$/);
  expect(onTooMany).toHaveBeenCalledTimes(1);
});

test('the clock can be set, and goes on from there', async () => {
  const phone = createPhone();
  const evening = Date.UTC(2027, 4, 1, 20);
  phone.setClock(evening);
  await new Promise((done) => setTimeout(done, 20));
  // Slightly less than the 20 waited, as timers and the clock round differently.
  expect(phone.now() - evening).toBeGreaterThanOrEqual(15);
  expect(phone.now() - evening).toBeLessThan(5000);
});

test('only addresses that some application takes are opened', async () => {
  const phone = createPhone();
  const opened = await Promise.all(
    ['https://a.example/', 'ALIPAYS://pay', 'file:///etc/passwd', 'javascript:1', ''].map((url) =>
      phone.openOutside(url),
    ),
  );
  expect(opened).toEqual([true, true, false, false, false]);
  // Refused addresses return before anything is noted.
  expect(phone.record.map(({ value }) => value)).toEqual(['https://a.example/', 'ALIPAYS://pay']);
});

test('native components answer by name and call back', async () => {
  const phone = createPhone({ components: nativeComponents });
  const installer = phone.channel('com.lumacast.android/install');
  // Granted by the default answer, as nobody attends; that answer is then kept, so the next line
  // has to replace it.
  expect(await installer.invoke('installApk', { apkPath: '/temporary/update.apk' })).toBe('ok');
  phone.setPermission('install', 'permanently_denied');
  expect(await installer.invoke('installApk', { apkPath: '/temporary/update.apk' })).toBe('');

  const overlay = phone.channel('com.lumacast/game_overlay');
  const heard: unknown[] = [];
  overlay.handle((method, args) => heard.push([method, args]));
  await overlay.invoke('show');
  // Showing the overlay has put the channel's own callClient here, so the call ends in the handler
  // set above.
  await phone.gameMenu.value?.('navigate', '/my/recharge');
  expect(heard).toEqual([['navigate', '/my/recharge']]);
  // An unknown channel can be had; only invoking a method on it fails.
  await expect(phone.channel('unknown').invoke('x')).rejects.toThrow('no method x');
});

test('the screen turns with the phone wherever the client allows both ways', () => {
  const phone = createPhone();
  phone.allowOrientations(['portrait']);
  // Portrait alone is allowed, so the screen stays, but the phone remembers how it is held and
  // turns once landscape is allowed.
  phone.hold('landscape');
  const seen = [phone.orientation.value];
  for (const allowed of [['portrait', 'landscape'], ['portrait']] as const) {
    phone.allowOrientations([...allowed]);
    seen.push(phone.orientation.value);
  }
  expect(seen).toEqual(['portrait', 'landscape', 'portrait']);
});
