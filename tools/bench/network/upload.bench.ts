/*
 * Compares the client's upload of a 100 MB file with a script that hashes the file and posts its
 * pieces in order. Both sides make a call for the user's information before the comparison starts.
 * Writing the random files stays outside both times: `send` starts its clock after the file
 * exists, and the page times the upload alone.
 */
import { createHash, randomBytes } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { mkdtemp, open, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { device } from '../../../service/testing/caller';
import { bench } from '../bench';

const mega = 1 << 20;
/**
 * Has to be a multiple of `piece`: the loop sends full pieces, and `size / piece` is sent as the
 * count, here 50.
 */
const size = 100 * mega;
const piece = 2 * mega;

/** The least that sends a file in pieces: its fingerprint, then one piece after the other. */
async function send(phone: ReturnType<typeof device>, path: string): Promise<number> {
  const began = performance.now();
  const hash = createHash('md5');
  // The file is hashed as it streams, so it never lies in memory whole for this step.
  for await (const chunk of createReadStream(path)) hash.update(chunk);
  const md5 = hash.digest('hex');
  await phone.call('/video/upload_create', { md5, size, chunk_size: piece, action: 'create' });
  const file = await open(path);
  // The end is exclusive: the piece with index 1 runs from 2,097,152 to 4,194,304, where index 2
  // begins.
  for (let start = 0; start < size; start += piece) {
    const bytes = new Uint8Array(piece);
    await file.read(bytes, 0, piece, start);
    const { code, error } = await phone.send('/video/upload_part', bytes, {
      'upload-id': md5,
      'file-md5': md5,
      'chunk-index': String(start / piece),
      'chunk-start': String(start),
      'chunk-end': String(start + piece),
      'chunk-size': String(piece),
      'total-size': String(size),
    });
    if (code !== 1) throw new Error(error);
  }
  await file.close();
  const { code, error } = await phone.call('/video/upload_complete', { md5, chunk_count: size / piece });
  if (code !== 1) throw new Error(error);
  return performance.now() - began;
}

bench('uploading 100 MB', async ({ service, openPage, compare }) => {
  const page = await openPage('network/client.html');
  await page.evaluate(() => window.bench.call('/user/user_info', {}));
  const phone = device(service.address);
  await phone.call('/user/user_info');
  const directory = await mkdtemp(join(tmpdir(), 'lumacast-bench-'));
  let turn = 0;
  await compare({
    turns: 5,
    // Each file is new to the service, which would not take one twice.
    async baseline() {
      const path = join(directory, String(++turn));
      await writeFile(path, randomBytes(size));
      const time = await send(phone, path);
      await rm(path);
      return time;
    },
    async subject() {
      // The baseline alone raises `turn`; the subject borrows the number for its name.
      const path = `/temporary/film_${turn}.mp4`;
      await page.evaluate((path) => window.bench.write(path, 100), path);
      return page.evaluate((path) => window.bench.upload(path), path);
    },
  });
  await rm(directory, { recursive: true });
});
