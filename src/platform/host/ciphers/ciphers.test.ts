import { createCipheriv, randomBytes } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { open } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import { pictureKey } from '@/domain/protected_picture';
import type { CipherBlock } from '../../contract/ciphers';
import { createHost, type RunningHost } from '../create_host';
import { DecryptionPool } from './decryption_pool';
import { DecryptionWorker } from './decryption_worker';

const key = pictureKey('https://pictures.example/a/3f2a91bc_cover.f1d?x=1');

function encrypted(size: number, { key: secret, iv } = key): CipherBlock & { plain: Buffer } {
  const plain = randomBytes(size);
  const cipher = createCipheriv('aes-256-cbc', secret, iv);
  return { data: Buffer.concat([cipher.update(plain), cipher.final()]), key: secret, iv, plain };
}

/** One result for each block, null where it failed. */
const decryptAll = (pool: DecryptionPool, blocks: CipherBlock[]) =>
  Promise.all(blocks.map((block) => pool.decrypt(block).catch(() => null)));

/** A pool whose threads the test can reach. */
function openPool() {
  const threads: DecryptionWorker[] = [];
  const pool = new DecryptionPool(async (position, onLost) => {
    const worker = await DecryptionWorker.spawn(position, onLost);
    threads.push(worker);
    return worker;
  });
  return { pool, threads };
}

it('derives the key of a picture from its name', () => {
  expect(Buffer.from(key.key).toString()).toBe('3f2a91bc'.repeat(4));
  expect(Buffer.from(key.iv).toString()).toBe('3f2a91bc'.repeat(2));
  const avatar = 'e10adc3949ba59abbe56e057f20f883e';
  expect(Buffer.from(pictureKey(`data/avatar/${avatar}.f1d`).key).toString()).toBe(avatar);
  expect(() => pictureKey('https://pictures.example/')).toThrow();
});

describe('the decryption pool', () => {
  it('shows nine of ten pictures when one is damaged, and goes on', async () => {
    const { pool, threads } = openPool();
    const pictures = Array.from({ length: 10 }, (_, at) => encrypted(20_000 + at * 100_000));
    pictures[7]!.data = Buffer.alloc(pictures[7]!.data.length, 1);
    const shown = await decryptAll(pool, pictures);
    for (const [at, picture] of pictures.entries())
      if (at === 7) expect(shown[at]).toBeNull();
      else expect(picture.plain.equals(shown[at]!)).toBe(true);
    const next = encrypted(600_000);
    expect(next.plain.equals(await pool.decrypt(next))).toBe(true);
    expect(threads).toHaveLength(2);
    pool.close();
  });

  it('still decrypts everything when its threads are killed at work', async () => {
    const { pool, threads } = openPool();
    await pool.initialize('flagship');
    const pictures = Array.from({ length: 24 }, () => encrypted(600_000));
    const shown = decryptAll(pool, pictures);
    await Promise.resolve();
    for (const thread of [...threads]) thread.dispose();
    for (const [at, bytes] of (await shown).entries()) expect(pictures[at]!.plain.equals(bytes!)).toBe(true);
    expect(threads.length).toBeGreaterThan(4);
    pool.close();
  });

  it('decrypts without threads while none starts, and asks for them again later', async () => {
    vi.useFakeTimers({ toFake: ['Date'] });
    let starts = 0;
    const pool = new DecryptionPool(async () => {
      starts++;
      throw new Error('no threads here');
    });
    const large = encrypted(600_000);
    for (let time = 0; time < 2; time++) expect(large.plain.equals(await pool.decrypt(large))).toBe(true);
    expect(starts).toBe(1);
    vi.setSystemTime(Date.now() + 30_000);
    expect(await pool.initialize()).toBe(false);
    expect(starts).toBe(2);
    vi.useRealTimers();
  });

  it.each([
    ['key', 20, 16, '密钥长度必须是16、24或32字节，当前: 20'],
    ['IV', 32, 12, 'IV长度必须是16字节，当前: 12'],
  ])('refuses a %s of the wrong length', async (_, keyLength, ivLength, message) => {
    const block = { data: Buffer.alloc(64), key: Buffer.alloc(keyLength), iv: Buffer.alloc(ivLength) };
    await expect(new DecryptionPool().decrypt(block)).rejects.toThrow(message);
  });
});

describe('a downloaded video', () => {
  const data = mkdtempSync(join(tmpdir(), 'ciphers-'));
  let phone: RunningHost;
  beforeAll(() => {
    phone = createHost({ data });
  });
  afterAll(async () => {
    await phone.close();
    rmSync(data, { recursive: true });
  });

  const secret = '0123456789abcdef';
  // Always the same: by chance, one wrong key in 256 leaves an end that looks sound.
  const plain = Buffer.alloc(599_990, 'a video ');
  const cipher = createCipheriv('aes-128-ecb', secret, null);
  const whole = Buffer.concat([cipher.update(plain), cipher.final()]);
  const output = '/external/video.mp4';
  const decrypt = async (input: Buffer, key = secret, options = {}) => {
    const { files, ciphers } = phone.modules;
    await files.write('/external/video.dat', input);
    await files.remove(output);
    await ciphers.decryptFile({ key, input: '/external/video.dat', output }, options);
    return files.read(output);
  };

  it('is decrypted piece by piece', async () => {
    const seen: number[][] = [];
    const result = await decrypt(whole, secret, { onProgress: (...progress: number[]) => seen.push(progress) });
    expect(plain.equals(result)).toBe(true);
    expect(seen).toEqual([262_144, 524_288, 600_000].map((done) => [done, 600_000]));
    expect(await decrypt(Buffer.alloc(0))).toHaveLength(0);
  });

  it.each([
    ['another key', whole, 'fedcba9876543210'],
    ['a key that AES does not take', whole, 'short'],
    ['a file cut off between two blocks', whole.subarray(0, 262_144), secret],
    ['a file cut off within a block', whole.subarray(0, 300_001), secret],
  ])('fails for %s and leaves nothing behind', async (_, input, key) => {
    await expect(decrypt(input, key)).rejects.toThrow();
    expect((await phone.modules.files.list('/external')).map(({ name }) => name)).toEqual(['video.dat']);
  });

  it('takes little memory whatever its length, and ends soon when cancelled', async () => {
    const size = 100 * 2 ** 20;
    const { data: directory, modules } = phone;
    // Blocks stand alone in this cipher: a hole in the file with a sound end is a whole encrypted video.
    const input = await open(directory.resolve('/external/long.dat'), 'w');
    await input.truncate(size);
    const end = createCipheriv('aes-128-ecb', secret, null).final();
    await input.write(end, 0, end.length, size - end.length);
    await input.close();

    const files = { key: secret, input: '/external/long.dat', output: '/external/long.mp4' };
    const used = () => process.memoryUsage().heapUsed + process.memoryUsage().external;
    const before = used();
    let [most, steps] = [0, 0];
    const watch = () => {
      most = Math.max(most, used() - before);
      steps++;
    };
    await modules.ciphers.decryptFile(files, { onProgress: watch });
    expect((await modules.files.stat(files.output))?.size).toBe(size - end.length);
    expect(most).toBeLessThan(20 * 2 ** 20);

    const cancel = new AbortController();
    let left = 0;
    const onProgress = () => {
      cancel.abort();
      left++;
    };
    const running = modules.ciphers.decryptFile(files, { signal: cancel.signal, onProgress });
    await expect(running).rejects.toMatchObject({ kind: 'cancelled' });
    expect(left).toBeLessThan(steps / 2);
  });
});
