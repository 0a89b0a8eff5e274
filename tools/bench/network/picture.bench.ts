/*
 * Compares the client's loading of an encrypted picture with a plain image element showing the
 * same picture unencrypted. Both kinds are prepared in memory and handed to a server in a child
 * process, which answers with its address before the page opens.
 */
import { fork } from 'node:child_process';
import { createCipheriv } from 'node:crypto';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { pictureKey } from '@/domain/protected_picture';
import { root } from '../../setup.mjs';
import { bench } from '../bench';

const covers = join(root, 'service/media/covers');
const pictures = readdirSync(covers).map((name) => readFileSync(join(covers, name)));

const turns = 100;

function protect(address: string, picture: Buffer): Buffer {
  // The key follows from the address, so a picture has to be encrypted for the very path under
  // which it is served.
  const { key, iv } = pictureKey(address);
  const cipher = createCipheriv('aes-256-cbc', key, iv);
  return Buffer.concat([cipher.update(picture), cipher.final()]);
}

bench('a protected picture, from request to decoded', async ({ openPage, compare }) => {
  // Every turn asks for a picture that nobody has seen yet; both kinds lie ready.
  const ready = new Map<string, Buffer>();
  // Numbers 0 to 100 make 101 pairs for 100 turns, which leaves one to spare; the source pictures
  // repeat when there are fewer.
  for (let turn = 0; turn <= turns; turn++) {
    const picture = pictures[turn % pictures.length]!;
    ready.set(`/${turn}.webp`, picture);
    ready.set(`/${turn}.f1d`, protect(`/${turn}.f1d`, picture));
  }
  // Advanced serialization carries the `Map` and its buffers across; JSON would lose the entries.
  const server = fork(join(root, 'tools/bench/network/picture_server.mjs'), {
    execArgv: [],
    serialization: 'advanced',
  });
  server.send(ready);
  const [address] = await once(server, 'message');
  const page = await openPage('network/client.html');
  let [plain, protectedOnes] = [0, 0];
  await compare({
    turns,
    baseline: () => page.evaluate((url) => window.bench.barePicture(url), `${address}/${plain++}.webp`),
    subject: () => page.evaluate((url) => window.bench.picture(url), `${address}/${protectedOnes++}.f1d`),
  });
  server.kill();
});
