/*
 * Tests storage against real files in a temporary folder that is made before each test and removed
 * after it. What has reached the disk is shown by building a second store on the same place, and
 * damage is done by writing into the files directly. The last group checks the name resolver with
 * real lookups and a local server.
 */
import { once } from 'node:events';
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises';
import { type AddressInfo, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { nameResolver } from '../name_resolver';
import { DataDirectory } from './data_directory';
import { createDatabase } from './database';
import { createFiles } from './files';
import { createPreferences } from './preferences';
import { createSecureStore } from './secure_store';

let data: DataDirectory;

beforeEach(async () => {
  data = new DataDirectory(await mkdtemp(join(tmpdir(), 'lumacast-storage-')));
});
afterEach(() => rm(data.root, { recursive: true }));

describe('files', () => {
  it('are written whole, appended, read in part, listed, moved and removed with all that is below', async () => {
    const files = createFiles(data);
    await files.write('/documents/a/b/one.txt', '云帆');
    // The second write must replace the first, not add to it; the ranges below count on exactly
    // ten bytes.
    await files.write('/documents/a/b/one.txt', '0123456789');
    await files.append('/documents/a/two.txt', 'xy');
    await files.append('/documents/a/two.txt', 'z');
    const part = async (range: object) => Buffer.from(await files.read('/documents/a/b/one.txt', range)).toString();
    expect([await part({ offset: 7 }), await part({ length: 2 }), await part({ offset: 8, length: 9 })]).toEqual([
      '789',
      '01',
      '89',
    ]);
    expect(await part({ offset: 99 })).toBe('');
    const listed = await files.list('/documents/a');
    // Sorted, because the order in which a folder is read is not fixed.
    expect(listed.map(({ path, directory, size }) => [path, directory, size]).sort()).toEqual([
      ['/documents/a/b', true, 0],
      ['/documents/a/two.txt', false, 3],
    ]);
    // Ten bytes in `b/one.txt` and three in `two.txt`, so the folder below is counted too.
    expect(await files.size('/documents/a')).toBe(13);
    await files.copy('/documents/a/two.txt', '/external/copy/two.txt');
    await files.rename('/documents/a/b/one.txt', '/external/one.txt');
    expect(await files.stat('/documents/a/b/one.txt')).toBeNull();
    expect(await files.md5('/external/one.txt')).toBe('781e5e245d69b566979b86e28d23f2c7');
    const ranges = [
      { offset: 0, length: 2 },
      { offset: 8, length: 2 },
    ];
    // The two ranges are bytes 0 to 1 and 8 to 9 of the ten digits, which together read "0189".
    await files.write('/external/ends', '0189');
    expect(await files.md5('/external/one.txt', ranges)).toBe(await files.md5('/external/ends'));
    await files.remove('/external');
    // Removing what is already empty must not fail.
    await files.remove('/external');
    expect(await files.list('/external')).toEqual([]);
    await expect(files.readText('/external/one.txt')).rejects.toMatchObject({ kind: 'not_found' });
    // The top folder itself is there again after its removal.
    expect((await readdir(data.root)).sort()).toContain('external');
  });

  it.each([
    '',
    'documents/a',
    '/',
    '/system/tokens',
    '/etc/passwd',
    '/documents/../system/tokens',
    '/documents/./a',
    '/documents/a\0',
  ])('never lie at %j', async (path) => {
    // `write` is async, so the refusal arrives as a rejection and not as a throw at the call.
    await expect(createFiles(data).write(path, 'x')).rejects.toMatchObject({ kind: 'refused' });
  });
});

describe('preferences', () => {
  // A function, since `data` is new for each test.
  const place = () => data.system('preferences.json');

  it('are on the disk when a write resolves, also those that came together', async () => {
    const preferences = createPreferences(place());
    // The three calls come in one turn and share a write; each must still find its value saved.
    await Promise.all([preferences.set('a', '一'), preferences.set('b', 2), preferences.set('c.d', ['x', 'y'])]);
    // A name that was never set is passed over.
    await preferences.remove('b', 'none');
    const again = createPreferences(place());
    expect(await again.all()).toEqual({ a: '一', 'c.d': ['x', 'y'] });
    expect(await again.all('c.')).toEqual({ 'c.d': ['x', 'y'] });
    expect(await again.get('b')).toBeNull();
    for (const value of [1.5, Number.NaN, true, null, [1], {}])
      await expect(preferences.set('e', value as never)).rejects.toThrow('texts, integers and lists');
  });

  it('in a damaged file cost the last change at most, and nothing else of the phone', async () => {
    const preferences = createPreferences(place());
    await preferences.set('a', 1);
    // The second save leaves the state before it, with `a` alone, in the copy; the damage below
    // therefore costs `b` and nothing else.
    await preferences.set('b', 2);
    await createSecureStore(data.system('secure.json'), data.system('secure.key')).write('login', 'signature');
    await writeFile(place(), '{"a": 1, "b"');
    expect(await createPreferences(place()).all()).toEqual({ a: 1 });
    const secrets = createSecureStore(data.system('secure.json'), data.system('secure.key'));
    expect(await secrets.read('login')).toBe('signature');
    // One file set aside means that the copy and the secure store's files were read without
    // trouble.
    expect((await readdir(join(data.root, 'system'))).filter((name) => name.includes('damaged'))).toHaveLength(1);
  });

  it('of a kind that nobody writes are left out alone', async () => {
    await writeFile(place(), '{"a": 1, "b": {"c": 2}, "d": "e"}');
    // An odd value is dropped on its own; it does not make the whole file count as damaged.
    expect(await createPreferences(place()).all()).toEqual({ a: 1, d: 'e' });
  });
});

describe('the secure store', () => {
  const open = () => createSecureStore(data.system('secure.json'), data.system('secure.key'));

  it('keeps nothing readable in its file, and no value under another name', async () => {
    await open().write('login', '签名 signature');
    expect(await open().read('login')).toBe('签名 signature');
    const content = JSON.parse(await readFile(data.system('secure.json'), 'utf8'));
    const key = await readFile(data.system('secure.key'));
    expect(JSON.stringify(content)).not.toContain('signature');
    expect(Buffer.from(content.login, 'base64').includes(key)).toBe(false);
    // `other` holds the sealed text of `login`, which fails because the name is part of what is
    // authenticated. `short` decodes to three bytes, too few even for the nonce.
    await writeFile(data.system('secure.json'), JSON.stringify({ ...content, other: content.login, short: 'AAAA' }));
    expect([await open().read('other'), await open().read('short'), await open().read('none')]).toEqual([
      null,
      null,
      null,
    ]);
    expect(await open().read('login')).toBe('签名 signature');
    await open().remove('login');
    // Values that cannot be opened still have their names listed.
    expect(await open().keys()).toEqual(['other', 'short']);
  });
});

describe('a database', () => {
  it('keeps rows, and a failed list of statements changes nothing', async () => {
    const database = createDatabase(data);
    const insert = (id: number) => ({ sql: 'insert into a values (?, ?)', values: [id, new Uint8Array([id])] });
    await database.run('cache', [{ sql: 'create table a (id integer primary key, body blob)' }, insert(1)]);
    // The first statement succeeds and the second hits the existing id 1, so row 2 has to be
    // rolled back.
    await expect(database.run('cache', [insert(2), insert(1)])).rejects.toThrow('UNIQUE');
    // One row is inserted, then the update touches rows 1 and 3. A surviving row 2 would make the
    // second count 3.
    expect(await database.run('cache', [insert(3), { sql: 'update a set body = null' }])).toEqual([1, 2]);
    expect(await database.all('cache', 'select id from a where id > ?', [1])).toEqual([{ id: 3 }]);
    await expect(database.all('../system/x', 'select 1')).rejects.toMatchObject({ kind: 'refused' });
    database.close();
  });

  it('whose process was killed has all that was written', async () => {
    const killed = createDatabase(data);
    await killed.run('cache', [{ sql: 'create table a (b)' }, { sql: 'insert into a values (1)' }]);
    // Lies inside the first folder, so the clean-up after the test takes it along.
    const after = new DataDirectory(await mkdtemp(join(data.root, 'after-')));
    // What the disk has at this moment, the killed one's lock included.
    await cp(data.resolve('/documents'), after.resolve('/documents'), { recursive: true });
    // Closed only after the copy, as closing would tidy up the very files that a killed process
    // leaves behind.
    killed.close();
    const database = createDatabase(after);
    await database.run('cache', [{ sql: 'insert into a values (2)' }]);
    expect(await database.all('cache', 'select b from a')).toEqual([{ b: 1 }, { b: 2 }]);
    database.close();
    await expect(database.all('cache', 'select b from a')).rejects.toMatchObject({ kind: 'cancelled' });
  });

  it.each([
    ['not a database', () => Buffer.from('not a database at all, but long enough to be looked at')],
    ['overwritten inside', (sound: Buffer) => sound.fill(0xee, 4096, 8192)],
  ])('that is %s is set aside for an empty one', async (_, damage) => {
    const first = createDatabase(data);
    await first.run('cache', [
      { sql: 'create table a (b text)' },
      { sql: `insert into a values ('${'x'.repeat(9000)}')` },
    ]);
    // Closing brings what is still in the write-ahead log into the main file, which is the one
    // damaged next.
    first.close();
    const place = data.resolve('/documents/cache.db');
    await writeFile(place, damage(await readFile(place)));
    const database = createDatabase(data);
    // This would fail if the old table were still there.
    await database.run('cache', [{ sql: 'create table a (b text)' }]);
    expect(await database.all('cache', 'select * from a')).toEqual([]);
    database.close();
  });
});

describe('the name resolver', () => {
  it('answers addresses, says when there are none, and waits no longer than asked', async () => {
    expect(await nameResolver.lookup('localhost', 5000)).toContain('127.0.0.1');
    // Names under `.invalid` are reserved and never resolve.
    await expect(nameResolver.lookup('no-such-host.invalid', 5000)).rejects.toMatchObject({ kind: 'connection' });
    vi.useFakeTimers();
    // The expectation is attached before the clock moves, so the rejection finds a handler.
    // Advancing by 5000 ends the wait before the real lookup can answer.
    const slow = expect(nameResolver.lookup('no-such-host.invalid', 5000)).rejects.toMatchObject({
      kind: 'connect_timeout',
    });
    vi.advanceTimersByTime(5000);
    await slow;
    // Later tests need the real clock again.
    vi.useRealTimers();
  });

  it('knows a server that is there from one that has gone', async () => {
    const server = createServer().listen(0, '127.0.0.1');
    await once(server, 'listening');
    // Port 0 had the system choose a free port, which is known only once the server listens.
    const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
    expect(await nameResolver.lookup(address, 5000)).toEqual(['127.0.0.1']);
    server.close();
    // The port must be released before the lookup, or the connection might still succeed.
    await once(server, 'close');
    await expect(nameResolver.lookup(address, 5000)).rejects.toMatchObject({ kind: 'connection' });
  });
});
