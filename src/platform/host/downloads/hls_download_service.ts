/*
 * Gathers a segmented film in a working directory and moves it into place only once the segments
 * and a local playlist are written, so an interrupted download never looks like a finished film.
 * Segments are fetched strictly in order, while at most one write to the disk overlaps the next
 * fetch. The local playlist is also what mending relies on: a single segment is replaced only when
 * the service's current playlist would still be written as the text on the disk.
 */
import { mkdir, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { PlatformFailure } from '../../contract/failure';
import type { ContentServers } from '../../contract/streams';
import type { PartLoader } from '../playback/part_loader';
import { type Part, type Playlist, readPlaylist } from '../playback/playlist';
import type { PublishedPlaylists } from '../playback/published_playlists';
import { writeWhole } from '../storage/write_file';
import type { Transfer } from './transfer';

const secondTryAfter = 500;
const usualDuration = 10;

/**
 * The downloaded files, the mended ones and the playlist entries must agree on this name. The
 * playlist passes its number as text, and 12 and '12' both give `segment_12.ts`.
 */
const segmentName = (at: number | string) => `segment_${at}.ts`;

interface HlsDownload {
  hash: string;
  servers: ContentServers;
  /** Where the film is gathered, and where it appears when it is whole. */
  working: string;
  directory: string;
}

/** Brings a film that comes in segments onto the disk, decrypted, with a playlist of its own. */
export class HlsDownloadService {
  /** What has to be mended once more did not play. */
  private readonly mended = new Set<string>();

  constructor(
    private readonly published: PublishedPlaylists,
    private readonly parts: PartLoader,
  ) {}

  async download({ hash, servers, working, directory }: HlsDownload, transfer: Transfer): Promise<void> {
    const published = await this.published.fetch(hash, servers, transfer);
    const playlist = readPlaylist(published.playlist, 'file:///', (address) => address);
    if (playlist.parts.length === 0) throw new PlatformFailure('bad_response', 'The playlist names no segments');
    await rm(working, { recursive: true, force: true });
    await mkdir(working, { recursive: true });
    try {
      await this.fetchAll(playlist.parts, working, transfer);
      await writeFile(join(working, 'index.m3u8'), localPlaylist(playlist));
      // An earlier copy survives until its successor is complete, and goes just before the rename,
      // which would fail on a directory that has content.
      await rm(directory, { recursive: true, force: true });
      await mkdir(dirname(directory), { recursive: true });
      await rename(working, directory);
    } catch (error) {
      await rm(working, { recursive: true, force: true });
      throw error;
    }
  }

  /** Fetches a segment of a film that is there already anew; fails where the service has another film by now. */
  async mend({ hash, servers, directory }: Omit<HlsDownload, 'working'>, at: number): Promise<Uint8Array> {
    const published = await this.published.fetch(hash, servers);
    const playlist = readPlaylist(published.playlist, 'file:///', (address) => address);
    const own = await readFile(join(directory, 'index.m3u8'), 'utf8');
    const part = playlist.parts[at];
    // An index past the end and a playlist that would now be written differently fail alike,
    // before anything on the disk is touched.
    if (!part || own !== localPlaylist(playlist)) throw new PlatformFailure('not_found', 'This film has changed');
    const place = join(directory, segmentName(at));
    // The set lives in memory: the first mend of a place goes straight to `load`, later ones of
    // this instance refuse the part beforehand.
    if (this.mended.has(place)) await this.parts.refuse(part);
    this.mended.add(place);
    const bytes = await this.parts.load(part);
    await writeWhole(place, bytes);
    return bytes;
  }

  private async fetchAll(parts: Part[], working: string, { signal, onProgress }: Transfer): Promise<void> {
    const began = performance.now();
    let [received, count] = [0, 0];
    const tell = () => {
      if (count === 0) return;
      // The full size is unknown, so the average so far stands for each segment: 3,000,000 bytes
      // in 3 of 10 segments give a total of 10,000,000. The estimate moves as segments differ in
      // size.
      const total = Math.floor(received / count) * parts.length;
      onProgress(received, total, (received * 1000) / Math.max(1, performance.now() - began));
    };
    // Its speed falls while nothing comes.
    const beat = setInterval(tell, 1_000);
    let writing: Promise<void> = Promise.resolve();
    try {
      for (const [at, part] of parts.entries()) {
        signal.throwIfAborted();
        const bytes = await this.fetch(part, signal);
        // The disk works while the next segment is on its way.
        await writing;
        writing = writeFile(join(working, segmentName(at)), bytes);
        // Keeps a failed write from counting as an unhandled rejection while the next segment
        // loads. The error is not lost, since `writing` itself is awaited later.
        writing.catch(() => {});
        received += bytes.length;
        count++;
        tell();
      }
    } finally {
      clearInterval(beat);
    }
    // The loop never waits for its last write, and the directory must not be renamed before that
    // is finished.
    await writing;
  }

  private async fetch(part: Part, signal: AbortSignal): Promise<Uint8Array> {
    try {
      return await this.parts.take(part, { signal });
    } catch {
      // An abort rejects this wait too, so a cancelled download makes no second try.
      await wait(secondTryAfter, undefined, { signal });
      return this.parts.take(part, { signal });
    }
  }
}

/** The playlist of a film whose segments stand beside it, without their keys. */
function localPlaylist({ text }: Playlist): string {
  const lines = text.split('\n');
  // A missing tag gives an empty string, which parses to NaN and falls back to 10 below; 9.2 is
  // rounded up to 10.
  const longest = Number.parseFloat(valueAfter(lines, '#EXT-X-TARGETDURATION:'));
  const written = [
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    `#EXT-X-TARGETDURATION:${Math.ceil(longest || usualDuration)}`,
    '#EXT-X-MEDIA-SEQUENCE:0',
    '#EXT-X-PLAYLIST-TYPE:VOD',
  ];
  let duration = usualDuration;
  for (const line of lines) {
    // `#EXTINF:9.6,` parses to 9.6 and is written as `#EXTINF:9.600000,`. Tags that match no
    // branch, such as those for keys, are dropped.
    if (line.startsWith('#EXTINF:')) duration = Number.parseFloat(line.slice('#EXTINF:'.length)) || usualDuration;
    else if (line.startsWith('#EXT-X-MAP:')) written.push(line.replace(/URI="(\d+)"/, 'URI="segment_$1.ts"'));
    else if (line === '#EXT-X-DISCONTINUITY') written.push(line);
    else if (/^\d+$/.test(line)) {
      written.push(`#EXTINF:${duration.toFixed(6)},`, segmentName(line));
      // A duration counts for one segment only; the next without its own gets the usual one.
      duration = usualDuration;
    }
  }
  return `${[...written, '#EXT-X-ENDLIST'].join('\n')}\n`;
}

const valueAfter = (lines: string[], tag: string) =>
  lines.find((line) => line.startsWith(tag))?.slice(tag.length) ?? '';
