/*
 * Runs a real `Delivery` behind a local HTTP server and checks what a client gets from it:
 * pictures, playlists, segments, ranges and refusals. The helpers go the client's way, from the
 * encrypted playlist to the key and the decrypted segments, whose packets are then read for their
 * times. One `delivery` serves all tests, so pictures and films added in one test stay there for
 * the next. The last group asks `delivery` and the media directory directly, without the server.
 */
import { createDecipheriv } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { ALL_FORMATS, BufferSource, EncodedPacketSink, Input } from 'mediabunny';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { avatarOf, creators, dramas, longVideos, playables, shortVideos } from '../content';
import { defaultSettings } from '../settings';
import { Delivery } from '.';
import { listPictures, mediaDirectory } from './media_files';

const delivery = new Delivery(defaultSettings);
let server: Server;
let host = '';

beforeAll(async () => {
  server = createServer((request, response) => {
    // Status 418 stands for "not ours": it shows that `answer` returned false and sent nothing,
    // which a 404 from `Delivery` itself could not.
    if (!delivery.answer(request, response, request.url!.split('?')[0]!)) response.writeHead(418).end();
  });
  // Port 0 lets the system choose a free one, so `host` is known only after listening has begun.
  // Code that runs while the tests are being collected must not call `get`.
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  host = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => void server.close());

const get = (path: string, init?: RequestInit) => fetch(host + path, init);
const bytesOf = async (path: string) => Buffer.from(await (await get(path)).arrayBuffer());

function open(cipher: string, key: Uint8Array, iv: Uint8Array, bytes: Uint8Array): Buffer {
  const decipher = createDecipheriv(cipher, key, iv);
  return Buffer.concat([decipher.update(bytes), decipher.final()]);
}

async function playlistOf(hash: string): Promise<string> {
  const reply = await get(`/m3/${hash}.m3`);
  expect(reply.headers.get('content-type')).toContain('json');
  const { s } = (await reply.json()) as { s: string };
  const { discoveryKey, discoveryIv } = defaultSettings;
  return open('aes-256-cbc', Buffer.from(discoveryKey), Buffer.from(discoveryIv), Buffer.from(s, 'base64')).toString();
}

/** The segments of a film as a client sees them: fetched by the playlist's addresses and decrypted. */
async function segmentsOf(hash: string): Promise<Buffer[]> {
  const lines = (await playlistOf(hash)).split('\n');
  // The address of the key and the IV stand in one line for the whole film, and the 32 hexadecimal
  // digits make the 16 bytes that AES-128 in CBC mode needs.
  const [, uri, iv] = /URI="([^"]+)",IV=0x([0-9a-f]{32})/.exec(lines.find((line) => line.startsWith('#EXT-X-KEY:'))!)!;
  const key = await bytesOf(uri!);
  expect(key).toHaveLength(16);
  const addresses = lines.filter((line) => line.startsWith('/video/'));
  // `Promise.all` keeps the order of the addresses, whichever reply comes first, so the position
  // in the result is the segment's index.
  return Promise.all(
    addresses.map(async (address) => open('aes-128-cbc', key, Buffer.from(iv!, 'hex'), await bytesOf(address))),
  );
}

/**
 * Packets come in decoding order, which may differ from the order of showing; sort the times
 * before comparing neighbours.
 */
async function timesOf(segment: Buffer, kind: 'video' | 'audio') {
  const input = new Input({ formats: ALL_FORMATS, source: new BufferSource(segment) });
  const track = kind === 'video' ? await input.getPrimaryVideoTrack() : await input.getPrimaryAudioTrack();
  const packets = [];
  for await (const packet of new EncodedPacketSink(track!).packets()) packets.push(packet);
  return packets;
}

describe('protected pictures', () => {
  it.each([
    ['a cover in any size', `/${longVideos[0]!.image}_1.f1d`, 'covers/snow-dawn.webp'],
    ['a cover of another size', `/${longVideos[0]!.image}_3.f1d`, 'covers/snow-dawn.webp'],
    ['an avatar', `/${avatarOf(creators[0]!.id)}.f1d`, 'avatars/xiaoman.webp'],
    ['an avatar with its time of change', `/${avatarOf(creators[0]!.id)}.f10m?17`, 'avatars/xiaoman.webp'],
  ])('%s opens with the key that its name gives', async (_, path, file) => {
    // Takes the last part of the path up to its first underscore or dot, so size, ending and query
    // do not count. `Buffer.alloc` repeats or cuts the name to fill 32 bytes of key and 16 of IV.
    const name = /([^/_.]+)[^/]*$/.exec(path)![1]!;
    const plain = open('aes-256-cbc', Buffer.alloc(32, name), Buffer.alloc(16, name), await bytesOf(path));
    expect(plain.equals(readFileSync(join(mediaDirectory, file)))).toBe(true);
  });

  it('shows a replaced one at once', async () => {
    const path = `/${avatarOf(77)}.f1d`;
    // The 404 comes first to show that this id has no picture yet; what is read later can only
    // come from `add`.
    expect((await get(path)).status).toBe(404);
    delivery.pictures.add(path, Buffer.from('first'));
    const first = await bytesOf(path);
    delivery.pictures.add(path, Buffer.from('second'));
    expect(await bytesOf(path)).not.toEqual(first);
  });
});

describe('films', () => {
  it('run on without a gap where the clip starts over, and end when they should', async () => {
    const film = shortVideos.find((each) => each.clip === 'fireworks')!;
    const segments = await segmentsOf(film.hash);
    // 24 seconds in segments of 2 make 12, and at 30 pictures a second 720 packets. A picture lost
    // or doubled where the clip repeats would change that number or shift the times after it.
    expect(segments).toHaveLength(film.duration / 2);
    const video = (await Promise.all(segments.map((each) => timesOf(each, 'video')))).flat();
    const audio = (await Promise.all(segments.map((each) => timesOf(each, 'audio')))).flat();
    const shown = video.map((packet) => packet.timestamp).sort((a, b) => a - b);
    expect(shown).toHaveLength(film.duration * 30);
    expect(shown.every((time, at) => Math.abs(time - at / 30) < 0.001)).toBe(true);
    // One AAC packet holds 1024 samples, so packet `at` has to start at `at` × 1024 / 44100
    // seconds, across segment borders too.
    expect(audio.every((packet, at) => Math.abs(packet.timestamp - (at * 1024) / 44100) < 0.001)).toBe(true);
    expect(audio.at(-1)!.timestamp).toBeGreaterThan(film.duration - 0.05);
  });

  it('cut the last segment to an odd length', async () => {
    const film = [...longVideos, ...shortVideos].find((each) => each.duration % 2 === 1)!;
    const playlist = await playlistOf(film.hash);
    const lengths = [...playlist.matchAll(/#EXTINF:([\d.]+)/g)].map((match) => Number(match[1]));
    expect(lengths.reduce((sum, length) => sum + length, 0)).toBeCloseTo(film.duration);
    // At 30 pictures a second, the last second takes 30 packets and a full segment of two seconds
    // 60. The room up to 36 is for pictures that are shown after the end but decoded before the
    // last one shown.
    expect((await timesOf((await segmentsOf(film.hash)).at(-1)!, 'video')).length).toBeLessThan(36);
  });

  it('can be added from an upload, and refused', async () => {
    const upload = readFileSync(join(mediaDirectory, 'clips/ski.mp4'));
    const found = await delivery.films.add('0123456789abcdef0123456789abcdef', upload);
    expect(found).toMatchObject({ width: 540, height: 960 });
    expect(await segmentsOf('0123456789abcdef0123456789abcdef')).toHaveLength(6);
    // `add` registers a hash only after the film was read and a first segment made, so a refused
    // upload leaves its address at 404.
    await expect(delivery.films.add('f'.repeat(32), Buffer.from('no film'))).rejects.toThrow();
    expect((await get(`/m3/${'f'.repeat(32)}.m3`)).status).toBe(404);
  });
});

describe('requests', () => {
  const picture = `/${longVideos[0]!.image}_1.f1d`;
  // Read straight from `delivery`, because the table below needs the size while tests are
  // collected, before `beforeAll` has started the server.
  const size = delivery.pictures.get(picture)!.length;

  it.each([
    ['bytes=0-9', 206, 10, `bytes 0-9/${size}`],
    [`bytes=${size - 5}-`, 206, 5, `bytes ${size - 5}-${size - 1}/${size}`],
    ['bytes=-7', 206, 7, `bytes ${size - 7}-${size - 1}/${size}`],
    [`bytes=${size}-`, 416, 0, `bytes */${size}`],
    ['lines=1-2', 200, size, null],
  ])('range %s', async (range, status, length, said) => {
    const reply = await get(picture, { headers: { range } });
    expect([reply.status, (await reply.arrayBuffer()).byteLength]).toEqual([status, length]);
    // A unit other than bytes is ignored: the whole picture comes with 200 and no `content-range`.
    // A start at or past the end gives 416 and the size alone.
    expect(reply.headers.get('content-range')).toBe(said);
  });

  it('answers HEAD without a body, and leaves other paths alone', async () => {
    const head = await get(picture, { method: 'HEAD' });
    expect(head.headers.get('content-length')).toBe(String(size));
    expect(head.headers.get('accept-ranges')).toBe('bytes');
    expect((await get('/data/covers/nothing_1.f1d')).status).toBe(404);
    expect((await get(`/video/${longVideos[0]!.hash}/9999.m4s`)).status).toBe(404);
    expect((await get('/status')).status).toBe(418);
    expect((await get('/video/list', { method: 'POST' })).status).toBe(418);
  });
});

describe('the world', () => {
  const pictures = listPictures();

  it('has a file behind every picture and film', () => {
    const works = [...longVideos, ...shortVideos];
    for (const { image } of works) expect(delivery.pictures.get(`/${image}_1.f1d`), image).toBeDefined();
    for (const { cover, wideCover } of dramas) {
      expect(delivery.pictures.get(`/${cover}`), cover).toBeDefined();
      expect(delivery.pictures.get(`/${wideCover}`), wideCover).toBeDefined();
    }
    for (const { avatar } of creators) expect(pictures.has(avatar), avatar).toBe(true);
    for (const clip of new Set([...playables.values()].map((each) => each.clip))) {
      expect(() => readFileSync(join(mediaDirectory, 'clips', `${clip}.mp4`)), clip).not.toThrow();
    }
  });

  it('shows no picture twice in its videos', () => {
    const works = [...longVideos, ...shortVideos];
    // A set drops doubles, so one shared image makes it smaller than the list.
    expect(new Set(works.map((each) => each.image)).size).toBe(works.length);
  });
});
