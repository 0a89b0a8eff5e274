/*
 * Checks that what people do in the world outlives a restart of the service. Most tests start it
 * on a fresh temporary directory, act through a device, close it, start it again and compare the
 * answers; some edit world.json in between to play an older service, a crash or a damaged file. A
 * few work on Changes or WorldMemory directly. The directory, the file's place and the running
 * service are shared variables, set anew by beforeEach and start, and afterEach closes the service
 * last started, even if the test has closed it already.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { handlers } from '../paths';
import { type RunningService, startService } from '../server';
import { device } from '../testing/caller';
import { LOGINS } from '../world/seeds/seed_logins';
import type { World } from '../world/world';
import { Changes } from './changes';
import { WorldMemory } from './world_memory';

let directory: string;
let place: string;
let service: RunningService;

/**
 * Uses the same directory at each call within a test, so a second start finds what the first
 * service left. The fixed code lets tests sign in with any phone number.
 */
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
  // Takes the address of the service running now, so the same identity can be asked before and
  // after a restart.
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
  // Nobody adds money to this account, so the film must cost something and still be cheap enough
  // for the purchase below to succeed.
  const film = found.find((each: { price: number }) => each.price > 0 && each.price <= 990);
  const { hash } = film;
  for (const path of ['/video/buy', '/like/add', '/history/add'])
    expect((await phone.call(path, { hash })).code).toBe(1);
  await phone.call('/comment/add', { video_hash: hash, content: '真好看' });
  await phone.call('/follow/add', { user_id: film.ext_info.user_id });
  await phone.call('/community/add', { content: '第一次发帖，大家好', category: 2 });
  // Card and token are fetched before the service closes: neither may appear in the file, and the
  // card has to work after the restart.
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
  // None of the three may lie in the file as plain text, although password and card are still
  // accepted further down.
  expect([stored.includes(card), stored.includes(token), stored.includes(password)]).toEqual([false, false, false]);
  await start();
  expect(await doings(phone.identity, hash)).toEqual(before);

  // Carries the guid of the seeded account instead of signing in again, so this shows that the
  // service still knows the account by its guid alone.
  const again = device(service.address, { ...author.identity, user_guid: known.guid });
  expect((await again.call('/user/user_info')).data.user).toMatchObject({ id: known.id, balance: known.balance });

  // Ids go on, the password holds, and the card still signs another device in.
  const second = device(service.address);
  expect((await second.call('/user/user_info')).data.user.id).toBeGreaterThan(before.user[0]);
  const scanner = device(service.address, { user_guid: phone.identity.user_guid, qr_login_signature: card });
  expect((await scanner.call('/user/user_info', { newlogin: true })).code).toBe(1);
  expect((await second.call('/user/login', { phone: '13900000001', password })).code).toBe(1);
});

it('answers after a restart what somebody asked right before', async () => {
  await start();
  const phone = device(service.address);
  const { ticket } = (await phone.call('/im/ticket_submit', { category: 1, description: '充值没有到账' })).data;
  // Closes before the answer to the ticket has come, so the restarted service has to take up what
  // was still owed.
  await service.close();
  await start();
  const again = device(service.address, phone.identity);
  const messages = async () => (await again.call('/im/ticket_chat_messages', { ticket_id: ticket.id })).data.messages;
  // toMatchObject compares the length of arrays too: exactly one message, so the answer is neither
  // lost nor given twice.
  await expect.poll(messages, { timeout: 5000 }).toMatchObject([{ sender_type: 2 }]);
});

it('knows what an earlier service took for an ordinary post as a chapter', async () => {
  await start();
  const phone = device(service.address);
  await phone.call('/community/add', { category: 3, title: '纸船渡口', content: '水会认得路。' });
  await service.close();
  // The file has two lines, a secret and then the changes as JSON. The first goes back untouched,
  // as the rest of the file may depend on it.
  const [secret, changes] = readFileSync(place, 'utf8').split('\n');
  const written = JSON.parse(changes!) as { made: { set: [key: unknown, value: unknown][] }[] };
  // Without its novel field the post looks as an earlier service would have left it. Book and
  // chapter then have to come from what remains, such as the title.
  for (const made of written.made) made.set = made.set.filter(([key]) => key !== 'novel');
  writeFileSync(place, `${secret}\n${JSON.stringify(written)}`);
  await start();
  const { list } = (await device(service.address, phone.identity).call('/community/my_list')).data;
  expect(list).toMatchObject([{ content_type: 'novel', novel: { book_title: '纸船渡口', chapter_title: '第1章' } }]);
});

it('gives what was kept the fields that are newer, and does without those that are gone', async () => {
  await start();
  const phone = device(service.address);
  const [film] = (await phone.call('/video/search', { keyword: '' })).data.list;
  await phone.call('/like/add', { hash: film.hash });
  await phone.call('/comment/add', { video_hash: film.hash, content: '真好看' });
  await phone.call('/community/add', { content: '第一次发帖，大家好', category: 2 });
  const before = await doings(phone.identity, film.hash);
  await service.close();
  const [secret, changes] = readFileSync(place, 'utf8').split('\n');
  const written = JSON.parse(changes!) as { made: { kind: string; set: [key: unknown, value: unknown][] }[] };
  // Taking these fields out of every made object gives a file from before they existed.
  // Changes.read has to fill them in from a fresh object of the same class.
  const newer = ['favorites', 'purchases', 'published', 'gameWallets', 'can_post'];
  for (const made of written.made) {
    made.set = made.set.filter(([key]) => !newer.includes(String(key)));
    // The other way round: a field in the file that the class may no longer take. Changes sets it
    // with Reflect.set, which returns false for a getter without a setter, where an assignment
    // would throw.
    if (made.kind === 'Account') made.set.push(['token', 'once a field']);
  }
  writeFileSync(place, `${secret}\n${JSON.stringify(written)}`);
  await start();
  expect(await doings(phone.identity, film.hash)).toEqual(before);
  expect((await device(service.address, phone.identity).call('/user/permission')).code).toBe(1);
});

it('fills in the parts of a record that a class holds', () => {
  class Person {
    readonly rights: Record<string, number> = { post: 0, sing: 0 };
    readonly songs = new Set<string>();
  }
  const seed = () => ({ people: [new Person()] });
  const world = seed();
  const changes = new Changes(world, { Person: () => new Person() }, []);
  // Comes after Changes was made, since its constructor notes the state that later changes are
  // measured against. The new rights lack sing, as if they had been written before it existed.
  Object.assign(world.people[0]!, { rights: { post: 2 } });
  // The first person is a seed with a changed field, this one is made anew; they take different
  // ways through write and read, and both have to be completed.
  world.people.push(Object.assign(new Person(), { rights: { post: 3 } }));
  const again = seed();
  // Both persons get their stored rights first. Then each is compared with a fresh Person: rights
  // is there and is a plain object, so the comparison goes one level deeper and adds sing: 0 while
  // post stays 2 or 3.
  new Changes(again, { Person: () => new Person() }, []).read(changes.write());
  expect(again.people.map(({ rights }) => rights)).toEqual([
    { post: 2, sing: 0 },
    { post: 3, sing: 0 },
  ]);
});

it('writes a moment after a change, so that a crash costs little', async () => {
  await start();
  const phone = device(service.address);
  const { id } = (await phone.call('/user/user_info')).data.user;
  await expect.poll(() => readdirSync(directory), { timeout: 5000 }).toContain('world.json');
  // What a crash at this moment would leave. It is put back after the close, whose own writing
  // would otherwise hide whether the earlier one was enough.
  const crashed = readFileSync(place);
  await service.close();
  writeFileSync(place, crashed);
  await start();
  expect((await device(service.address, phone.identity).call('/user/user_info')).data.user.id).toBe(id);
});

it('keeps whatever any operation leaves in the world', async () => {
  await start();
  const phone = device(service.address);
  const videos = (await phone.call('/video/search', { keyword: '', sort: 'play', long: true })).data.list;
  const free = videos.find((each: { price: number }) => each.price === 0);
  const paid = videos.find((each: { price: number }) => each.price > 0);
  const [post] = (await phone.call('/community/list', { category: 2 })).data.list;
  // One set of parameters for all operations, each of which takes what it knows. The calls below
  // add the ids and hashes, and their answers are not checked, since many may refuse; what counts
  // is that the world they leave can be written and read.
  const common = {
    ...{ user_id: 3, role_id: 1, platform_code: 'yunfan', game_code: 'gomoku', category: 2, category_id: 2 },
    ...{
      content: '写点什么',
      title: '一个标题',
      message: '你好',
      description: '说明',
      username: '新名字',
      keyword: '湖',
    },
    ...{ money: 100, amount: 100, plan: 1, plan_id: 1, payment: 1, drama_id: 1, dramaId: 1, episode_id: 1, tag_id: 1 },
    ...{ phone: '13900000002', verify_code: '2468', md5: '0'.repeat(32), size: 1000, chunk_size: 1000, ticket_id: 1 },
  };
  const complaints = vi.spyOn(console, 'error').mockReturnValue();
  // Signing in or out or changing the password could leave the device with another account, and
  // the comparison at the end needs the same one.
  const leaves = /login|logout|modify_password/;
  for (const about of [free, paid, post])
    for (const path of Object.keys(handlers).filter((one) => !leaves.test(one)))
      await phone.call(path, { ...common, hash: about.hash, video_hash: about.hash, post_id: post.id, id: about.id });
  const { id, balance } = (await phone.call('/user/user_info')).data.user;
  await service.close();
  // Checked only after the close, which may still have something to write and to complain about.
  expect(complaints.mock.calls).toEqual([]);
  complaints.mockRestore();
  await start();
  const again = device(service.address, phone.identity);
  expect((await again.call('/user/user_info')).data.user).toMatchObject({ id, balance });
});

it('names a class that nobody can make again, and keeps the rest', () => {
  class Stranger {}
  const seed = () => ({ likes: new Set([1]), guests: [] as unknown[] });
  const world = seed();
  const changes = new Changes(world, {}, []);
  world.likes.add(2);
  // One stranger is a field of a plain object and one stands in the list itself. The first costs
  // its object just that field, the second drops out of the list.
  world.guests.push({ name: '小满', of: new Stranger() }, new Stranger());
  const written = changes.write();
  // Filled while writing, so it is read after write; being a set, it names the class once for both
  // strangers.
  expect([...changes.unknown]).toEqual(['Stranger']);
  const again = seed();
  new Changes(again, {}, []).read(written);
  expect(again).toEqual({ likes: new Set([1, 2]), guests: [{ name: '小满' }] });
});

it('leaves out what hangs on something that is no longer seeded, and keeps the rest', () => {
  const seed = (...films: string[]) => ({
    films: new Map(films.map((name) => [name, { name, plays: 0 }])),
    likes: new Set<unknown>(),
    comments: [] as unknown[],
  });
  const world = seed('lake', 'sea');
  const changes = new Changes(world, {}, []);
  const [lake, sea] = [world.films.get('lake')!, world.films.get('sea')!];
  lake.plays = sea.plays = 1;
  for (const film of [lake, sea]) {
    world.likes.add(film);
    world.comments.push({ of: film, replies: [{ to: film }] });
  }
  const again = seed('lake');
  // The four are the reply to "sea" in its list, the like of "sea", the comment on "sea", and the
  // change of plays on "sea" itself. The comment and the reply are records that lack a part, so
  // they go as a whole, while the lists and the set around them stay.
  expect(new Changes(again, {}, []).read(changes.write())).toBe(4);
  const kept = again.films.get('lake')!;
  expect(again).toEqual({
    films: new Map([['lake', { name: 'lake', plays: 1 }]]),
    likes: new Set([kept]),
    comments: [{ of: kept, replies: [{ to: kept }] }],
  });
});

it('tries again what an older service set aside, while nothing was done since', async () => {
  await start();
  const phone = device(service.address);
  const { id } = (await phone.call('/user/user_info')).data.user;
  await service.close();
  renameSync(place, `${place}.old-1`);
  // Keeps the secret line and replaces everything after it with an empty set of changes: a service
  // that started afresh and in which nothing happened.
  writeFileSync(place, readFileSync(`${place}.old-1`, 'utf8').replace(/\n.*/s, '\n{"changes":[],"made":[]}'));
  await start();
  expect((await device(service.address, phone.identity).call('/user/user_info')).data.user.id).toBe(id);
});

it('finds the copy of a file that was cut short, and writes again what a full disk did not take', async () => {
  await start();
  const phone = device(service.address);
  const { id } = (await phone.call('/user/user_info')).data.user;
  // The first writing has to be done before the like is added, so that the close writes a second
  // time and an earlier copy exists.
  await expect.poll(() => readdirSync(directory), { timeout: 5000 }).toContain('world.json');
  await phone.call('/like/add', { hash: (await phone.call('/video/search', { keyword: '' })).data.list[0].hash });
  await service.close();
  // The JSON breaks off after 400 bytes and can't be parsed, so the id has to come from the copy.
  writeFileSync(place, readFileSync(place).subarray(0, 400));
  await start();
  expect((await device(service.address, phone.identity).call('/user/user_info')).data.user.id).toBe(id);
  await service.close();

  rmSync(directory, { recursive: true });
  const memory = new WorldMemory(place);
  const world = { likes: new Set<number>() } as unknown as World & { likes: Set<number> };
  Object.assign(world, { resume() {}, tickets: {} });
  memory.join(world);
  world.likes.add(1);
  // Directories that are not empty stand where the file and its copy belong, so neither can be
  // written or replaced.
  for (const file of [place, `${place}.before`]) mkdirSync(join(file, 'in the way'), { recursive: true });
  const complaints = vi.spyOn(console, 'error').mockReturnValue();
  // A failed writing must not make close throw; it complains once and still holds the change.
  await memory.close();
  expect(complaints).toHaveBeenCalledOnce();
  complaints.mockRestore();
  rmSync(place, { recursive: true });
  // Nothing has changed since, yet the like has to be written now, because the first attempt did
  // not get through.
  await memory.close();
  expect(readFileSync(place, 'utf8')).toContain('/likes');
});

it('has written what it says about money', async () => {
  await start();
  const phone = device(service.address);
  const { list } = (await phone.call('/video/search', { keyword: '', sort: 'play', long: true })).data;
  const film = list.find((each: { price: number }) => each.price > 0 && each.price <= 990);
  // Unlike the test of a crash above, this one does not wait for the file: once the purchase is
  // answered, it must be on the disk already.
  expect((await phone.call('/video/buy', { hash: film.hash })).code).toBe(1);
  // As it lies there at this moment, which a crash would leave.
  const kept = readFileSync(place);
  const { balance } = (await phone.call('/user/user_info')).data.user;
  await service.close();
  // Undoes whatever the close wrote, so the balance can only come from the file as it was right
  // after the purchase.
  writeFileSync(place, kept);
  await start();
  const after = (await device(service.address, phone.identity).call('/user/user_info')).data.user;
  expect(after.balance).toBe(balance);
});

it('sets aside what it cannot read, and keeps nothing after a reset', async () => {
  // Valid JSON of the wrong shape: 7 can't be iterated, so reading fails after parsing has
  // succeeded.
  writeFileSync(place, 'secret\n{"changes":7,"made":[]}');
  await start();
  expect(readdirSync(directory).some((name) => name.startsWith('world.json.old-'))).toBe(true);
  await fetch(`${service.address}/_control/reset`, { method: 'POST' });
  // Makes something happen after the reset that would be worth keeping, so the missing file shows
  // that nothing is written any more.
  await device(service.address).call('/user/user_info');
  await service.close();
  expect(readdirSync(directory)).not.toContain('world.json');
  await start();
});
