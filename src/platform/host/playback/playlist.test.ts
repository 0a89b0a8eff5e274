/*
 * Checks how readPlaylist turns a playlist into the text for the player and the list of parts
 * behind its numbers. The read helper puts the required first line before the given lines and sets
 * a network address as base; tests that need a file base or a wrong first line call readPlaylist
 * themselves.
 */
import { expect, test } from 'vitest';
import { contentHostsTag, readPlaylist } from './playlist';

const read = (...lines: string[]) =>
  readPlaylist(['#EXTM3U', ...lines].join('\n'), 'http://a/film/index.m3u8', (address) => `stream ${address}`);

test('the player meets numbers in place of addresses, and no keys', () => {
  const { text, parts, opening } = read(
    '#EXT-X-KEY:METHOD=AES-128,URI="http://one/video/key",IV=0x0000000000000000000000000000000a',
    '#EXT-X-MAP:URI="http://one/video/head.mp4"',
    '#EXTINF:2,',
    'http://one/video/0.m4s',
    '#EXTINF:2,',
    'http://one/video/1.m4s',
    '#EXT-X-ENDLIST',
    `${contentHostsTag}http://one/ http://two/backup/`,
  );
  // Each number is a place in parts: the head is 0 and the segments are 1 and 2.
  expect(text).toBe('#EXTM3U\n#EXT-X-MAP:URI="0"\n#EXTINF:2,\n1\n#EXTINF:2,\n2\n#EXT-X-ENDLIST\n');
  expect(opening).toEqual(parts.slice(0, 2));
  expect(parts[1]).toMatchObject({
    hosts: ['http://one/', 'http://two/backup/'],
    path: 'video/0.m4s',
    lasting: true,
    key: { place: { path: 'video/key' }, iv: Buffer.from(`${'0'.repeat(31)}a`, 'hex') },
  });
});

test('a segment without an IV takes its number; a key ends where the playlist says so', () => {
  const { parts } = read(
    '#EXT-X-MEDIA-SEQUENCE:7',
    '#EXT-X-KEY:METHOD=AES-128,URI="key"',
    'a.ts',
    'b.ts',
    '#EXT-X-KEY:METHOD=NONE',
    'c.ts',
  );
  // The last byte of the IV shows the sequence number, which starts at 7 and rises by one with
  // each segment.
  expect(parts.map(({ key }) => key?.iv.at(-1))).toEqual([7, 8, undefined]);
  expect(parts[0]).toMatchObject({ hosts: ['http://a'], path: '/film/a.ts', lasting: false });
});

test('blanks between attributes, a key beside the films and lines that nobody knows are no fault', () => {
  const { parts } = readPlaylist(
    [
      '#EXTM3U',
      '#EXT-X-KEY:METHOD=AES-128, URI="/keys/a.key"',
      'made by hand',
      '#EXTINF:2,',
      '#EXT-X-NEW:1',
      'http://one/video/0.ts',
      `${contentHostsTag}http://one/ http://two/backup/`,
    ].join('\n'),
    'file:///',
    String,
  );
  // Since this playlist tells lengths, 'made by hand' names no segment: no #EXTINF stands before
  // it. The unknown tag after #EXTINF does not use up that length.
  expect(parts).toHaveLength(1);
  // A path with one leading slash belongs to the content hosts and loses the slash, as each host
  // already ends in one.
  expect(parts[0]!.key?.place).toMatchObject({ hosts: ['http://one/', 'http://two/backup/'], path: 'keys/a.key' });
});

test('a master playlist leads to streams of their own', () => {
  const { text } = read('#EXT-X-STREAM-INF:BANDWIDTH=1', 'low/index.m3u8');
  expect(text).toContain('\nstream http://a/film/low/index.m3u8\n');
});

test.each([
  ['text that is none', ['']],
  ['a cipher without a player', ['#EXTM3U', '#EXT-X-KEY:METHOD=SAMPLE-AES,URI="key"', 'a.ts']],
  ['a file of the phone', ['#EXTM3U', 'file:///etc/passwd']],
])('%s is refused', (_, lines) => {
  expect(() => readPlaylist(lines.join('\n'), 'file:///', String)).toThrow();
});
