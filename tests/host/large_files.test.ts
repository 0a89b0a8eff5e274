/*
 * Sends 100 MB along every way a file can take through the host and checks that memory stays far
 * below that. A small server in this process plays the network: it counts what is posted and
 * produces as many bytes as the address asks for. The host runs as a program of its own and
 * reports its memory over the link, while this process stands for the page and is measured as
 * well.
 */
import { mkdtemp, rm, stat } from 'node:fs/promises';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { fileAddress } from '@/platform/contract/files';
import type { Host } from '@/platform/contract/host';
import { PageLink } from '@/platform/link/page_link';
import { type Program, startProgram } from '../support/program';

const megabyte = 1024 * 1024;
const size = 100 * megabyte;

let data: string;
let program: Program;
let cookie: string;
let link: PageLink;
let host: Host;
let network: string;
let received = 0;
const server = createServer(async (request, response) => {
  if (request.method === 'POST') {
    received = 0;
    for await (const chunk of request) received += (chunk as Buffer).length;
    response.end();
    return;
  }
  // The path is the number of bytes wanted, so "/20971520" answers 20 MB. Whole pieces of a
  // megabyte are sent, so the number must be a multiple of that to agree with the announced
  // length.
  const length = Number(request.url!.slice(1));
  response.writeHead(200, { 'content-length': length });
  const piece = Buffer.alloc(megabyte, 'film');
  // Waits whenever the socket is full. Otherwise the film would pile up in this process and spoil
  // the measurement of the page's side.
  for (let sent = 0; sent < length; sent += piece.length)
    if (!response.write(piece)) await new Promise((resolve) => response.once('drain', resolve));
  response.end();
});

beforeAll(async () => {
  data = await mkdtemp(join(tmpdir(), 'lumacast-large-'));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  network = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  program = await startProgram('host', ['--data', data]);
  const { origin, host: authority } = new URL(program.said.address);
  cookie = (await fetch(program.said.address)).headers.getSetCookie()[0]!.split(';')[0]!;
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      constructor(address: string) {
        super(address, { origin, headers: { cookie } });
      }
    },
  );
  link = new PageLink(`ws://${authority}/_host/link`);
  host = link.host;
});

afterAll(async () => {
  link.close();
  await program.kill();
  // Open connections would keep the server from closing.
  server.closeAllConnections();
  server.close();
  await rm(data, { recursive: true });
});

/** The most that the host's memory grew, in megabytes, while the work went on. */
async function growth(work: () => Promise<unknown>): Promise<number> {
  const before = await host.system.residentMemory();
  let most = before;
  let done = false;
  const watch = (async () => {
    // Samples about every 20 ms, because a peak is gone once the work is over. From 80 MB at the
    // start and 112 at most, the answer is 32.
    while (!done) {
      most = Math.max(most, await host.system.residentMemory());
      await wait(20);
    }
  })();
  // Ends the watch even when the work fails, or the loop would go on for good.
  await work().finally(() => {
    done = true;
  });
  await watch;
  return (most - before) / megabyte;
}

const film = '/external/film.mp4';

/** Every way that a large file takes; each answers the bytes that arrived. */
const ways = {
  async download(length: number) {
    await host.http.request({ url: `${network}/${length}`, answer: { file: film } });
    return (await stat(join(data, film))).size;
  },
  async upload() {
    await host.http.request({ url: network, body: { file: film } });
    return received;
  },
  async 'file address'() {
    const reply = await fetch(new URL(fileAddress(film), program.said.address), { headers: { cookie } });
    let length = 0;
    for await (const chunk of reply.body!) length += chunk.length;
    return length;
  },
  async stream(length: number) {
    let streamed = 0;
    const onChunk = (chunk: Uint8Array) => {
      streamed += chunk.length;
    };
    await host.http.request({ url: `${network}/${length}`, answer: 'stream' }, { onChunk });
    return streamed;
  },
};

it('100 MB take hardly more memory than 20', async () => {
  // A first round with 20 MB lets both sides take what they need once, so it isn't counted as
  // growth later.
  for (const way of Object.values(ways)) expect(await way(20 * megabyte)).toBe(20 * megabyte);
  // Measured once for all ways, so the page's side may grow by 50 MB in total, while the host gets
  // a new baseline for each way.
  const page = process.memoryUsage().rss;
  for (const [name, way] of Object.entries(ways)) {
    const grown = await growth(async () => expect(await way(size), name).toBe(size));
    expect(grown, name).toBeLessThan(50);
    expect((process.memoryUsage().rss - page) / megabyte, `the page's side, ${name}`).toBeLessThan(50);
  }
});
