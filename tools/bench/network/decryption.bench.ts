/*
 * Compares the client's decryption pool with two plain worker threads on the same 64 encrypted
 * pictures. Pool and threads are started before the comparison and live through all its turns, so
 * their start is not measured. A turn ends when the last picture is back.
 */
import { createCipheriv, randomBytes } from 'node:crypto';
import { Worker } from 'node:worker_threads';
import { DecryptionPool } from '@/platform/host/ciphers/decryption_pool';
import { bench } from '../bench';

const threads = 2;
const key = randomBytes(32);
const iv = randomBytes(16);
const pictures = Array.from({ length: 64 }, () => {
  const cipher = createCipheriv('aes-256-cbc', key, iv);
  // 204,800 bytes are a whole number of 16-byte blocks, so the padding adds a full block: 204,816
  // bytes.
  return Buffer.concat([cipher.update(randomBytes(200 * 1024)), cipher.final()]);
});

/** The least that a program can write: a picture goes to a thread, the thread hands it back decrypted. */
const program = `
  const { parentPort } = require('node:worker_threads');
  const { createDecipheriv } = require('node:crypto');
  parentPort.on('message', ({ data, key, iv }) => {
    const decipher = createDecipheriv('aes-256-cbc', key, iv);
    const plain = decipher.update(data);
    parentPort.postMessage([plain, decipher.final()], [plain.buffer]);
  });`;

async function timed(work: () => Promise<unknown>): Promise<number> {
  const began = performance.now();
  await work();
  return performance.now() - began;
}

bench('decrypting 64 pictures of 200 KB', async ({ compare }) => {
  const pool = new DecryptionPool();
  await pool.initialize('medium');
  const bare = Array.from({ length: threads }, () => new Worker(program, { eval: true }));
  const share = (thread: Worker, at: number) =>
    new Promise<void>((resolve) => {
      // With two threads, thread 0 takes pictures 0, 2, 4 and so on, thread 1 the others: 32 each.
      const own = pictures.filter((_, picture) => picture % threads === at);
      let left = own.length;
      // The threads outlive a turn, so the listener of the turn before has to go or it would go on
      // counting with its own `left`.
      thread.removeAllListeners('message');
      thread.on('message', () => --left === 0 && resolve());
      for (const data of own) thread.postMessage({ data, key, iv });
    });
  await compare({
    turns: 100,
    baseline: () => timed(() => Promise.all(bare.map(share))),
    subject: () => timed(() => Promise.all(pictures.map((data) => pool.decrypt({ data, key, iv })))),
  });
  pool.close();
  await Promise.all(bare.map((thread) => thread.terminate()));
});
