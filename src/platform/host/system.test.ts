/*
 * Exercises the system module through whole hosts that work on a temporary directory. One host
 * serves every test and keeps its state between them; a test that needs a restart or a second
 * phone makes a further host and closes it itself. Packages are built with the service's own code,
 * and the last test sends its requests through a real local service.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startService } from '../../../service/server';
import { defaultSettings as service } from '../../../service/settings';
import { device } from '../../../service/testing/caller';
import { encryptText } from '../../../service/wire/cipher';
import { makePackage } from '../../../service/wire/update_package';
import { opensOutside } from '../contract/system';
import { createHost, type RunningHost } from './create_host';

let data: string;
let host: RunningHost;

beforeAll(async () => {
  data = await mkdtemp(join(tmpdir(), 'lumacast-system-'));
  host = createHost({ data });
});
afterAll(async () => {
  // The host is closed before the directory it works in disappears.
  await host.close();
  await rm(data, { recursive: true });
});

it('a package tells its name and who signed it, unless anything of it was changed', async () => {
  const { readPackage, information } = host.modules.system;
  const { packageName, certificate } = await information();
  const own = makePackage(packageName, '1.1.0', Buffer.from('content'), service.signingKey);
  const read = async (bytes: Buffer | string) => {
    await writeFile(host.data.resolve('/external/update.apk'), bytes);
    return readPackage('/external/update.apk');
  };
  expect(await read(own)).toEqual({ packageName, certificate, version: '1.1.0' });
  // Another key still gives a readable package: the reader names the signer and leaves the
  // comparison of certificates to its caller.
  const foreign = await read(makePackage(packageName, '1.1.0', Buffer.from('content'), 'ab'.repeat(32)));
  expect(foreign?.certificate).toMatch(/^[0-9a-f]{64}$/);
  expect(foreign?.certificate).not.toBe(certificate);
  // Latin-1 maps each byte to one character and back, so an edit of the text leaves all other
  // bytes as they were.
  const text = own.toString('latin1');
  for (const changed of [
    `${text}.`,
    text.replace('1.1.0', '9.1.0'),
    text.replace('content', 'c0ntent'),
    'PK',
    'x'.repeat(1e6),
  ])
    expect(await read(Buffer.from(changed, 'latin1'))).toBeNull();
});

it('a phone keeps its identifier, also when a crash has cut its file short', async () => {
  const place = join(data, 'system/device_identifier');
  // The list is built before the first write, so its last entry is seven characters of the whole
  // file, not of the emptied one.
  for (const content of [readFileSync(place, 'utf8'), '', readFileSync(place, 'utf8').slice(0, 7)]) {
    writeFileSync(place, content);
    const again = createHost({ data });
    expect(await again.modules.system.information()).toEqual(await host.modules.system.information());
    await again.close();
  }
});

it.each([
  ['https://example.com/', true],
  ['alipays://platformapi/startapp', true],
  [' HTTP://example.com', true],
  ['file:///etc/passwd', false],
  ['javascript:alert(1)', false],
  ['example.com', false],
])('%s may go to another application: %s', (url, may) => {
  expect(opensOutside(url)).toBe(may);
});

it('a code arrives at the phone that asked for it, and at no other', async () => {
  const local = await startService({ settings: { sendText: () => {} } });
  const other = createHost({ data: join(data, 'other') });
  const heard: string[] = [];
  const listening = new AbortController();
  const { signal } = listening;
  // Each watch listens from this call on, before a code is asked for. It ends by rejecting when
  // the signal aborts, hence the catch.
  const watches = [host, other].map(({ modules }, at) =>
    modules.system.watchTexts({ onText: (text) => void heard.push(`${at} ${text}`), signal }).catch(() => {}),
  );
  const asks = (phone: RunningHost, number: string) =>
    phone.modules.http.request({
      url: `${local.address}/user/verify_code`,
      headers: device(local.address).headers('0123456789abcdef'),
      body: JSON.stringify({ s: encryptText(JSON.stringify({ phone: number }), '0123456789abcdef') }),
    });
  await asks(other, '13900000001');
  await asks(host, '13900000002');
  // The leading digit is the phone's place in the list above: `other` is 1 and asked first.
  expect(heard).toEqual([expect.stringMatching(/^1 【云帆】验证码 \d{4}，/), expect.stringMatching(/^0 【云帆】/)]);
  // The watches run until this abort, so waiting for them earlier would never end.
  listening.abort();
  await Promise.all(watches);
  await Promise.all([other.close(), local.close()]);
});
