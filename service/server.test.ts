/*
 * Tests the service over real HTTP: the cipher and its wire format, who gets an answer, the
 * control door that makes answers fail or wait, and some of the seeded content. One service is
 * shared by nearly all tests, and rules and noted requests are deleted before each of them. The
 * world, the clock and the line are not, so a test that changes the world or the clock puts it
 * back itself. The tests for a service of one user start their own, with a key and without the
 * control door.
 */
import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest';
import { longVideos } from './content';
import { type RunningService, startService } from './server';
import { device } from './testing/caller';
import { decryptText, encryptText, encryptWithPair } from './wire/cipher';

let service: RunningService;
const control = (method: string, path: string, body?: object, headers = {}) =>
  fetch(`${service.address}/_control/${path}`, { method, headers, body: body && JSON.stringify(body) });

beforeAll(async () => {
  service = await startService();
});
afterAll(() => service.close());
// Tests count the noted requests and read the first one, so nothing may be left over from the test
// before.
beforeEach(async () => {
  await control('DELETE', 'rules');
  await control('DELETE', 'requests');
});

describe('the encrypted protocol', () => {
  it('has the agreed cipher texts', () => {
    // Fixed texts rather than a round trip: encrypting and decrypting would still fit together if
    // both changed in the same way, but clients would no longer understand the service.
    expect(encryptText('{"category":-1}', '0123456789ab4def')).toBe('eR9emoui8K2W+kbURPrWug==');
    expect(encryptText('{"code":1,"data":{"list":[]},"error":""}', 'abcde')).toBe(
      '5x5GIw4AFJaliGXyRONqT11/1bXStf6QSi1h20j7Ft11ekBp4YZftU3TqrO06sey',
    );
    const key = '3c9a71e0d5b84f26a1e7c39d0b52f8e4';
    expect(encryptWithPair('127.0.0.1:18080', key, '7d2e94b1c06a3f58')).toBe('CixBX+iv1dDR9XU9UUoVeg==');
  });

  it('answers a request made of the agreed bytes', async () => {
    // The body is the cipher text from the test above, under the same id, so the request does not
    // depend on the caller's own encryption.
    const reply = await fetch(`${service.address}/video/list`, {
      method: 'POST',
      headers: { ...device(service.address).headers('0123456789ab4def'), 'content-type': 'application/json' },
      body: '{"s":"eR9emoui8K2W+kbURPrWug=="}',
    });
    expect(reply.headers.get('content-type')).toContain('application/json');
    const { s } = (await reply.json()) as { s: string };
    // The answer is encrypted under an id of its own, which comes in the response-id header.
    const answer = JSON.parse(decryptText(s, reply.headers.get('response-id')!));
    expect(answer).toMatchObject({ code: 1, error: '', data: { list: expect.any(Array) } });
    // The notes hold the parameters as decrypted, which shows that the service read the body
    // correctly.
    const { requests } = await (await control('GET', 'requests?path=/video/list')).json();
    expect(requests).toMatchObject([{ path: '/video/list', params: { category: -1 } }]);
  });

  it('refuses what it cannot read', async () => {
    const reply = await fetch(`${service.address}/video/list`, { method: 'POST', body: '{"s":"AAAA"}' });
    // The status has to come from the exchange itself, since errors that reach the server's own
    // catch end as 413 or 500.
    expect(reply.status).toBe(400);
  });

  it('leads a name lookup to itself', async () => {
    const reply = await fetch(`${service.address}/dns-query?type=16&name=any.name`);
    const { Answer } = (await reply.json()) as { Answer: { data: string }[] };
    const host = encryptWithPair(service.address.slice(7), '3c9a71e0d5b84f26a1e7c39d0b52f8e4', '7d2e94b1c06a3f58');
    expect(Answer[0]!.data).toBe(`"${host}"`);
  });
});

describe('a service of one user', () => {
  // Starting a process as another user takes root.
  const isRoot = process.platform === 'linux' && process.getuid?.() === 0;
  // Asks from a child process, because the user who asks is what matters and this process has just
  // one. It runs in "/", since another user may have no access to the directory of the tests.
  const ask = async (path: string, uid: number, key = '') => {
    const headers = `{ headers: { authorization: 'Bearer ${key}' } }`;
    const program = `fetch('${own.address}${path}', ${headers}).then(({ status }) => console.log(status))`;
    const { stdout } = await promisify(execFile)(process.execPath, ['-e', program], { uid, gid: uid, cwd: '/' });
    return Number(stdout);
  };
  let own: RunningService;
  beforeAll(async () => {
    own = await startService({ key: 'secret', control: false });
  });
  afterAll(() => own.close());

  it.runIf(isRoot)('answers nobody else on this computer, unless they bring its key', async () => {
    // Uid 0 is the user who started the service and 65534 a stranger, who gets 403 without the key
    // and 200 with it. The four ask at the same time, so one asker's answer must not be given to
    // another.
    const asked = [ask('/status', 0), ask('/status', 65534), ask('/status', 65534, 'secret'), ask('/status', 0)];
    expect(await Promise.all(asked)).toEqual([200, 403, 200, 200]);
  });

  it('has no control door', async () => {
    // With the door shut, its paths are looked up like others and end as not found.
    expect((await fetch(`${own.address}/_control/requests`)).status).toBe(404);
  });
});

describe('the control door', () => {
  it('makes a path fail as a rule says, as often as it says', async () => {
    const phone = device(service.address);
    const config = () => phone.call('/config');
    // `times: 1` uses the rule up, so the second call gets the normal answer.
    await control('POST', 'rules', { path: '/config', code: -6, error: '账号已在其他设备登录', times: 1 });
    expect(await config()).toMatchObject({ code: -6, error: '账号已在其他设备登录' });
    expect((await config()).code).toBe(1);

    // Without its id, damaged or cut short, an answer cannot be read, and the caller must reject
    // rather than return something.
    await control('POST', 'rules', { path: '/config', withoutResponseId: true, times: 1 });
    await expect(config()).rejects.toThrow();
    await control('POST', 'rules', { path: '/config', damaged: true, times: 1 });
    await expect(config()).rejects.toThrow();
    await control('POST', 'rules', { path: '/config', cut: true, times: 1 });
    await expect(config()).rejects.toThrow();
    // Has no `times`, so it stays until it is deleted.
    await control('POST', 'rules', { path: '/config', data: { qun: 'x' }, delay: 80 });
    const before = performance.now();
    expect((await config()).data).toEqual({ qun: 'x' });
    // Five milliseconds less than the delay, as room for inexact timers.
    expect(performance.now() - before).toBeGreaterThan(75);
    await control('DELETE', 'rules');
    expect((await config()).data.res_server).toBe(`${service.address}/`);

    // The delay is far longer than the test may take, so the call can finish only because its rule
    // is deleted.
    await control('POST', 'rules', { path: '/config', delay: 60_000 });
    const late = config();
    // Waits until the request has arrived; deleted earlier, the rule would not have caught it.
    // This is the eighth call of /config in this test, and failed ones are noted too.
    await vi.waitFor(async () => {
      const { requests } = await (await control('GET', 'requests?path=/config')).json();
      expect(requests).toHaveLength(8);
    });
    await control('DELETE', 'rules?path=/config');
    expect((await late).code).toBe(1);
  });

  it('holds back a finished answer, which tells how things stood before', async () => {
    const phone = device(service.address);
    const { hash } = (await phone.call('/video/list', { category: -1 })).data.list[0];
    const isLiked = async () => (await phone.call('/video/ext_info', { hash })).data.ext_info.is_like;
    // Unlike `delay`, `hold` lets the answer be worked out at once and keeps back just the
    // sending.
    await control('POST', 'rules', { path: '/video/ext_info', hold: 200, times: 1 });
    const old = isLiked();
    // Parameters appear in the note once the request has been read. Until then the expectation
    // throws and is tried again.
    await vi.waitFor(async () => {
      const { requests } = await (await control('GET', 'requests?path=/video/ext_info')).json();
      expect(requests[0].params).toBeDefined();
    });
    await phone.call('/like/add', { hash });
    // The rule was used up by the first call, so this one overtakes it.
    const latest = await isLiked();
    expect(await old).not.toEqual(latest);
    // Takes back the like, which the following tests would see.
    await control('POST', 'reset');
  });

  it('slows the line, which all answers share', async () => {
    const picture = `${service.address}/${longVideos[0]!.image}_1.f1d`;
    const load = async () => (await (await fetch(picture)).arrayBuffer()).byteLength;
    const size = await load();
    // Two of them in half a second.
    await control('POST', 'line', { kilobits: (2 * size * 8) / 500 });
    const before = performance.now();
    expect(await Promise.all([load(), load()])).toEqual([size, size]);
    // With a line for each answer, both would be done after about 250 ms.
    expect(performance.now() - before).toBeGreaterThan(480);
    expect((await control('POST', 'line', { kilobits: 'slow' })).status).toBe(400);
  });

  it('works for pages and media', async () => {
    await control('POST', 'rules', { path: '/', status: 503 });
    expect((await fetch(`${service.address}/`, { method: 'HEAD' })).status).toBe(503);
    // Rules go by the path as requested, so one for "/" leaves the same page under the second path
    // alone.
    expect((await fetch(`${service.address}/backup/`, { method: 'HEAD' })).status).toBe(200);
  });

  it('is closed to web pages and to rules that say nothing', async () => {
    // Browsers send `origin` and proxies `via`; either is enough to be turned away.
    for (const from of [{ origin: 'http://127.0.0.1:1' }, { via: '1.1 lumacast' }])
      expect((await control('GET', 'requests', undefined, from)).status).toBe(403);
    // The misspelt key must be reported, or a test would wait for a failure that no rule brings.
    expect((await control('POST', 'rules', { path: '/config', cod: 1 })).status).toBe(400);
  });

  it('brings the seeded world back', async () => {
    const phone = device(service.address);
    const first = async () => (await phone.call('/video/list', { category: -1 })).data.list[0];
    const before = await first();
    await control('POST', 'reset');
    await phone.call('/like/add', { hash: before.hash });
    await control('POST', 'reset');
    // The time of publishing may differ, as a new world is built at a later moment.
    expect(await first()).toEqual({ ...before, add_time: expect.any(Number) });
  });
});

it('has every picture that its answers name', async () => {
  const phone = device(service.address);
  const answers = await Promise.all([
    phone.call('/config'),
    phone.call('/game/list_v2'),
    phone.call('/ai/role_plaza_list'),
    phone.call('/ai_drama/new', { page: 1 }),
  ]);
  // Finds the paths in the raw text, wherever the answers put them. The set asks for a shared
  // picture once.
  const paths = new Set(JSON.stringify(answers).match(/data\/[\w/-]+\.f1d/g));
  // If the pattern found nothing, the loop below would pass without checking a picture.
  expect(paths.size).toBeGreaterThan(40);
  const missing: string[] = [];
  for (const path of paths) {
    const reply = await fetch(`${service.address}/${path}`, { method: 'HEAD' });
    if (!reply.ok) missing.push(path);
  }
  expect(missing).toEqual([]);
});

it('opens no advertisement by itself for somebody new: a splash from the second start on, pop-ups after a day', async () => {
  const phone = device(service.address);
  const opening = async () => {
    const { splash, ads } = (await phone.call('/config')).data;
    return [splash.length, ads.filter((ad: { display_position: string }) => ad.display_position === 'popup').length];
  };
  // Counts from the real time, not from the clock as last set. A day has 1440 minutes, so 1441 is
  // just past it.
  const later = (minutes: number) => control('POST', 'clock', { now: Date.now() + minutes * 60_000 });
  expect(await opening()).toEqual([0, 0]);
  await phone.call('/user/user_info');
  expect(await opening()).toEqual([0, 0]);
  await later(5);
  expect(await opening()).toEqual([1, 0]);
  await later(1441);
  expect(await opening()).toEqual([1, 2]);
  await control('POST', 'clock', {});
});
