import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { type RunningService, startService } from '../server';
import { device } from '../testing/caller';
import { LOGINS } from '../world/seeds/seed_logins';

let directory: string;
let place: string;
let service: RunningService;

const start = async () => {
  service = await startService({ dataDirectory: directory, remembers: true, settings: { fixedCode: '2468' } });
};
beforeEach(() => {
  directory = mkdtempSync(join(tmpdir(), 'service-'));
  place = join(directory, 'world.json');
});
afterEach(async () => {
  await service.close();
  rmSync(directory, { recursive: true, force: true });
});

/** What a person sees of what they did, the balance included. */
async function doings(identity: Record<string, string>, video: string) {
  const phone = device(service.address, identity);
  const data = async (path: string, params: object = {}) => (await phone.call(path, params)).data;
  const { user } = await data('/user/user_info');
  return {
    user: [user.id, user.phone, user.username, user.balance],
    video: (await data('/video/info', { hash: video })).video.ext_info,
    bought: (await data('/video/buy_list', { long: true })).records.length,
    follows: (await data('/user/follow', { order: 'follow' })).follow.map(({ id }: { id: number }) => id),
    watched: (await data('/history/list', {})).histories.map(({ hash }: { hash: string }) => hash),
    money: (await data('/income/income_order_list')).income_order_list,
    comments: (await data('/comment/get', { video_hash: video })).comments[0],
    posts: (await data('/community/my_list')).list.length,
  };
}

it('finds everything that people did after a restart, and answers as before', async () => {
  await start();
  const phone = device(service.address);
  await phone.call('/user/verify_code', { phone: '13900000001' });
  await phone.call('/user/login', { phone: '13900000001', verify_code: '2468', newlogin: true });
  await phone.call('/user/verify_code', { phone: '13900000001' });
  const password = 'longer-than-six';
  await phone.call('/user/modify_password', {
    phone: '13900000001',
    verify_code: '2468',
    password,
    password2: password,
  });
  const found = (await phone.call('/video/search', { keyword: '', sort: 'play', long: true })).data.list;
  const film = found.find((each: { price: number }) => each.price > 0 && each.price <= 990);
  const { hash } = film;
  for (const path of ['/video/buy', '/like/add', '/history/add'])
    expect((await phone.call(path, { hash })).code).toBe(1);
  await phone.call('/comment/add', { video_hash: hash, content: '真好看' });
  await phone.call('/follow/add', { user_id: film.ext_info.user_id });
  await phone.call('/community/add', { content: '第一次发帖，大家好', category: 2 });
  const card = (await phone.call('/user/identity_card')).data.qr_login_signature;
  const token = (await phone.call('/user/user_info')).data.token;
  const before = await doings(phone.identity, hash);
  const author = device(service.address);
  const known = (await author.call('/user/login', { phone: LOGINS.author, password: LOGINS.password })).data.user;
  expect(before).toMatchObject({
    bought: 1,
    video: { is_like: 1, is_buy: 1 },
    comments: { content: '真好看' },
    posts: 1,
  });
  expect(before.follows).toEqual([film.ext_info.user_id]);

  await service.close();
  const stored = readFileSync(place, 'utf8');
  expect([stored.includes(card), stored.includes(token), stored.includes(password)]).toEqual([false, false, false]);
  await start();
  expect(await doings(phone.identity, hash)).toEqual(before);

  const again = device(service.address, { ...author.identity, user_guid: known.guid });
  expect((await again.call('/user/user_info')).data.user).toMatchObject({ id: known.id, balance: known.balance });

  // Ids go on, the password holds, and the card still signs another device in.
  const second = device(service.address);
  expect((await second.call('/user/user_info')).data.user.id).toBeGreaterThan(before.user[0]);
  const scanner = device(service.address, { user_guid: phone.identity.user_guid, qr_login_signature: card });
  expect((await scanner.call('/user/user_info', { newlogin: true })).code).toBe(1);
  expect((await second.call('/user/login', { phone: '13900000001', password })).code).toBe(1);
});

it('writes a moment after a change, so that a crash costs little', async () => {
  await start();
  const phone = device(service.address);
  const { id } = (await phone.call('/user/user_info')).data.user;
  await expect.poll(() => readdirSync(directory), { timeout: 5000 }).toContain('world.json');
  const crashed = readFileSync(place);
  await service.close();
  writeFileSync(place, crashed);
  await start();
  expect((await device(service.address, phone.identity).call('/user/user_info')).data.user.id).toBe(id);
});

it('sets aside what it cannot read, and keeps nothing after a reset', async () => {
  writeFileSync(place, 'secret\n{"changes":[{"place":"/gone","set":[]}],"made":[]}');
  await start();
  expect(readdirSync(directory).some((name) => name.startsWith('world.json.old-'))).toBe(true);
  await fetch(`${service.address}/_control/reset`, { method: 'POST' });
  await device(service.address).call('/user/user_info');
  await service.close();
  expect(readdirSync(directory)).not.toContain('world.json');
  await start();
});
