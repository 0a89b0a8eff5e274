/*
 * Plays and downloads films while rules make the hosts of a test service misbehave, and checks
 * what reaches the player. One in-process client serves all tests, and a plain HTTP server on
 * loopback hands requests to its routes, so that playlists and pieces are fetched as a player
 * would. A test sets rules on paths of its own films, looks at the outcome through `piecesAt`, and
 * in places clears the rules to look again. Films are dealt out by index, which keeps concurrent
 * tests out of each other's way.
 */
import { readdir, readFile, writeFile } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { longVideos, shortVideos } from '../../../../service/content';
import type { Rule } from '../../../../service/wire/control';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { DownloadState } from '../../contract/downloads';
import { streamAddress } from '../../contract/streams';
import { isFilm } from './film_format';

let client: InProcess;
let door: Server;
beforeAll(async () => {
  client = await startInProcess();
  door = createServer((request, reply) => {
    const path = decodeURIComponent(request.url!);
    void client.host.routes.find(({ prefix }) => path.startsWith(prefix))!.serve(request, reply, path);
  });
  await new Promise<void>((done) => door.listen(0, '127.0.0.1', done));
});
afterAll(async () => {
  // `close` stops new connections; those that `fetch` keeps alive have to be cut as well. The
  // client goes last, since the door passes requests on to it.
  door.close().closeAllConnections();
  await client.close();
});

/**
 * The keys end up in the test titles. The delay of 60 seconds is longer than the 30 a concurrent
 * test may take, so a late host passes only if the client stops waiting for it.
 */
const faults: Record<string, Omit<Rule, 'path'>> = {
  damaged: { damaged: true },
  missing: { status: 404 },
  refused: { status: 503 },
  'broken off': { cut: true },
  late: { delay: 60_000 },
};
/**
 * The ten rows below take films 0 to 9, the five playlist tests 10 to 14, and the remaining tests
 * the last four. At least 19 films must pass this filter, or two tests would share one.
 */
const films = [...longVideos, ...shortVideos].filter(({ duration }) => duration > 10 && duration < 100);
/**
 * Both hosts are the same service, the second under `/backup/`, so a rule can strike one and spare
 * the other. It is a function because `client` is not set until `beforeAll` has run.
 */
const servers = () => {
  const hosts = [`${client.service}/`, `${client.service}/backup/`];
  return { playlists: hosts, segments: hosts };
};

/** What the player gets for each piece: its bytes, "" for one it goes over, or the status of a failure. */
async function piecesAt(path: string): Promise<string[]> {
  const address = `http://127.0.0.1:${(door.address() as AddressInfo).port}${path}`;
  const playlist = await (await fetch(address)).text();
  const told: string[] = [];
  // Lines that do not start with `#` name the pieces, relative to the playlist's own address.
  for (const name of playlist.match(/^[^#\n]+/gm)!.slice(0, 4)) {
    const reply = await fetch(address.replace('index.m3u8', name));
    const bytes = new Uint8Array(await reply.arrayBuffer());
    // An answer of 200 whose bytes are no film is told as '200', so it cannot pass for a good
    // piece.
    told.push(reply.ok && isFilm(bytes) ? 'film' : `${reply.status}`);
  }
  return told;
}

const play = async (hash: string) =>
  piecesAt(streamAddress((await client.host.modules.streams.fetch(hash, servers())).path));
const whole = ['film', 'film', 'film', 'film'];

const rows = Object.entries(faults).flatMap(([fault, rule]) =>
  [['one host'], ['one host', 'both']].map((hosts) => ({ fault, rule, where: hosts.at(-1)! })),
);

test.concurrent.each(rows.map((row, at) => ({ ...row, hash: films[at]!.hash })))(
  'a piece that is $fault at $where costs no more than itself, and is there once the hosts are well',
  { timeout: 30_000 },
  async ({ rule, where, hash }) => {
    const paths = [`/video/${hash}/2.m4s`, ...(where === 'both' ? [`/backup/video/${hash}/2.m4s`] : [])];
    for (const path of paths) await client.door.rule({ path, ...rule });
    // Piece 2 is the third entry. It is 410 when neither host has it sound, while its neighbours
    // still come through.
    expect(await play(hash)).toEqual(['film', 'film', where === 'both' ? '410' : 'film', 'film']);
    for (const path of paths) await client.door.clearRules(path);
    // This fails if a lost piece were remembered as lost after the hosts have recovered.
    expect(await play(hash)).toEqual(whole);
  },
);

test.concurrent.each(
  Object.entries(faults).map(([fault, rule], at) => ({ fault, rule, hash: films[rows.length + at]!.hash })),
)('a playlist that is $fault at one host comes from the other', { timeout: 30_000 }, async ({ rule, hash }) => {
  await client.door.rule({ path: `/m3/${hash}.m3`, ...rule });
  expect(await play(hash)).toEqual(whole);
});

test('pieces that are refused side by side are lost together', async () => {
  const { hash } = films.at(-4)!;
  for (const host of ['', '/backup'])
    for (const piece of [0, 1]) await client.door.rule({ path: `${host}/video/${hash}/${piece}.m4s`, status: 503 });
  expect(await play(hash)).toEqual(['410', '410', 'film', 'film']);
});

test('while all hosts are unwell no piece is given up; a damaged key is as bad as a damaged film', async () => {
  const [first, second] = films.slice(-2).map(({ hash }) => hash) as [string, string];
  // With every piece refused at both hosts the answer is 502, unlike the 410 of the test above,
  // where other pieces could still be had.
  for (const host of ['', '/backup']) await client.door.rule({ path: `${host}/video/${first}/*`, status: 503 });
  expect(await play(first)).toEqual(['502', '502', '502', '502']);
  await client.door.rule({ path: `/video/${second}/key`, damaged: true });
  expect(await play(second)).toEqual(whole);
});

test('a download is only complete with sound pieces, and gets back what was damaged later', async () => {
  const { downloads } = client.host.modules;
  const { hash, title, duration } = films.at(-3)!;
  const segments = join(client.data, `external/hls_${hash}`);
  // Each try opens a fresh watch and ends it at the first report. `waitFor` repeats this until the
  // one task there is has the wanted state.
  const reaches = (code: number) =>
    vi.waitFor(
      async () => {
        const heard = new AbortController();
        let codes: number[] = [];
        const onChange = (tasks: { state_code: number }[]) => {
          codes = tasks.map(({ state_code }) => state_code);
          heard.abort();
        };
        await downloads.watch({ signal: heard.signal, onChange });
        expect(codes).toEqual([code]);
      },
      { timeout: 20_000 },
    );
  const paths = ['', '/backup'].map((host) => `${host}/video/${hash}/1.m4s`);
  for (const path of paths) await client.door.rule({ path, damaged: true });
  await downloads.configure({ servers: servers() });
  await downloads.add({ id: hash, title, duration, video_url: `m3u8:${hash}`, cover_url: '', islongvideo: true });
  await reaches(DownloadState.failed);
  // The first host still sends the piece damaged, so the download can finish only with the one
  // from the backup.
  await client.door.clearRules(paths[1]);
  await downloads.resume([hash]);
  await reaches(DownloadState.done);
  const names = (await readdir(segments)).filter((name) => name.endsWith('.ts'));
  for (const name of names) expect(isFilm(await readFile(join(segments, name))), name).toBe(true);

  // As an earlier version may have left it.
  const damage = () => writeFile(join(segments, 'segment_1.ts'), 'damaged');
  await damage();
  const address = (await downloads.serve(`/external/hls_${hash}`))!;
  // With all hosts refusing, the three films can only come from the disk, and the damaged segment
  // has no replacement.
  await client.door.rule({ path: '/*', status: 503 });
  expect(await piecesAt(address)).toEqual(['film', '410', 'film', 'film']);
  await client.door.clearRules('/*');
  expect(await piecesAt(address)).toEqual(whole);
  // The piece fetched anew must also have been written back, not just passed on to the player.
  expect(isFilm(await readFile(join(segments, 'segment_1.ts')))).toBe(true);
});
