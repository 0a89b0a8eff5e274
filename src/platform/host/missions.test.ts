/*
 * Runs missions against a host in this process and a service whose rules delay or cut replies, and
 * counts the requests that arrive there. One client serves all tests: rules and recorded requests
 * are cleared before each, but a mission stays known until done is called, so tests tidy up after
 * themselves. The limit of 3000 ms is set before the host restarts, because missions are given it
 * once, when they are created.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { createMissions } from './missions';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  client.configure({ missions: { limit: 3000 } });
  await client.restartHost();
});
beforeEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
});
afterAll(() => client.close());

const path = '/status';
/**
 * The mark defaults to the id, so two missions get in each other's way only when a test gives them
 * the same mark.
 */
const mission = (id: string, { mark = id, to = client.service } = {}) => ({
  id,
  account: 'me',
  mark,
  note: `about ${id}`,
  request: { url: to + path },
});
/**
 * Asked for anew each time, since a restart puts other missions in place of those a test might
 * have held on to.
 */
const missions = () => client.host.modules.missions;
const arrived = async () => (await client.door.requests(path)).length;

test('asked twice it is sent once, and its reply waits until it has been taken', async () => {
  // Both calls are made before either is answered. The first enters its mission without awaiting
  // in between, so the second finds it by id and shares its outcome.
  const [first, second] = await Promise.all([missions().run(mission('a')), missions().run(mission('a'))]);
  expect([first.state, second.reply, await arrived()]).toEqual(['answered', first.reply, 1]);
  expect(await missions().open()).toEqual([{ id: 'a', account: 'me', mark: 'a', note: 'about a' }]);
  expect((await missions().end('a')).reply?.status).toBe(200);
  await missions().done('a');
  expect([await missions().open(), (await missions().end('a')).state]).toEqual([[], 'unsent']);
});

test('of those that can not be told apart only one is under way', async () => {
  await client.door.rule({ path, delay: 200 });
  const first = missions().run(mission('b', { mark: '35000' }));
  await vi.waitFor(async () => expect(await arrived()).toBe(1));
  // The same account and mark are taken until done is called for b. The refused c is never
  // entered, so it needs no done.
  expect((await missions().run(mission('c', { mark: '35000' }))).state).toBe('unsent');
  expect([(await first).state, await arrived()]).toEqual(['answered', 1]);
  await missions().done('b');
});

test('what never left is told from what was broken off, and from what takes too long', async () => {
  const nobody = await missions().run(mission('d', { to: 'http://127.0.0.1:9' }));
  await client.door.rule({ path, cut: true, times: 1 });
  const cut = await missions().run(mission('e'));
  await client.door.rule({ path, delay: 5000, times: 1 });
  const slow = await missions().run(mission('f'));
  expect([nobody.state, cut.state, slow.state]).toEqual(['unsent', 'lost', 'lost']);
  // What remains of the limit since the start: broken off after 50 ms it would be 2950, while the
  // slow one has used up its 3000 and gets 0.
  expect([cut.arrivesWithin > 0, slow.arrivesWithin]).toEqual([true, 0]);
  // Whoever sets the clock forward does not make it safe to pay again.
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
  await client.door.rule({ path, cut: true, times: 1 });
  expect((await missions().run(mission('j'))).arrivesWithin).toBeGreaterThan(0);
  clock.mockRestore();
  for (const id of 'defj') await missions().done(id);
});

test('what a full disk can not note does not leave', async () => {
  const refuse = () => Promise.reject(new Error('ENOSPC: no space left'));
  const old = { keys: async () => ['mission old'], read: async () => '{"mark":"","note":"","sent":0}' };
  // The note is written before the request goes out, so a refused write stops the mission there.
  // The old entry was sent in 1970, far beyond the month, and is left out even though it can not
  // be removed.
  const { modules } = createMissions(client.host.modules.http, { ...old, write: refuse, remove: refuse }, 1000);
  expect(await modules.open()).toEqual([]);
  expect(await modules.run(mission('i'))).toMatchObject({ state: 'unsent', isDiskFull: true });
  expect(await arrived()).toBe(0);
});

test('a host that ends waits a little, and the next one knows what it lost', async () => {
  await client.door.rule({ path, delay: 300, times: 1 });
  const quick = missions().run(mission('g'));
  await vi.waitFor(async () => expect(await arrived()).toBe(1));
  await client.restartHost();
  expect((await quick).state).toBe('answered');

  await client.door.rule({ path, delay: 4000, times: 1 });
  const slow = missions().run(mission('h'));
  await vi.waitFor(async () => expect(await arrived()).toBe(2));
  await client.restartHost();
  expect((await slow).state).toBe('lost');
  // The restarted host has read h back from its store as lost, so running it again finds the id
  // and sends nothing: the count stays at 2.
  expect((await missions().run(mission('h'))).state).toBe('lost');
  expect((await missions().open()).map(({ id }) => id)).toEqual(['g', 'h']);
  expect(await arrived()).toBe(2);
  for (const id of 'gh') await missions().done(id);
  await client.restartHost();
  expect(await missions().open()).toEqual([]);
});
