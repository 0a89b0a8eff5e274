import { createCipheriv, createHash } from 'node:crypto';
import { playables } from '../content';
import { Clip } from './clip';
import { Kept } from './kept';
import { readClip } from './media_files';

const KEPT_SEGMENTS = 96 * 2 ** 20;

interface Film {
  clip: () => Promise<Clip>;
  duration: number;
}

const digest = (text: string) => createHash('md5').update(text).digest();

/** Playlists, keys and encrypted segments of everything that can be played, by hash. */
export class Films {
  private readonly clips = new Map<string, Promise<Clip>>();
  private readonly added = new Map<string, Film>();
  private readonly segments = new Kept(KEPT_SEGMENTS);

  /** Makes an uploaded film playable under a hash. Fails for files that no browser engine could play. */
  async add(hash: string, film: Uint8Array | string): Promise<{ width: number; height: number; duration: number }> {
    const clip = await Clip.read(film);
    // Sound that does not fit into the segments shows here, not when somebody presses play.
    await clip.segment(0, clip.duration);
    this.added.set(hash, { clip: async () => clip, duration: clip.duration });
    return { width: clip.width, height: clip.height, duration: clip.duration };
  }

  has(hash: string): boolean {
    return this.added.has(hash) || playables.has(hash);
  }

  key(hash: string): Buffer {
    return digest(`key ${hash}`);
  }

  async playlist(hash: string): Promise<string> {
    const { clip, duration } = this.find(hash);
    const spans = (await clip()).spans(duration);
    const longest = Math.max(...spans.map((span) => span.duration));
    return [
      '#EXTM3U',
      '#EXT-X-VERSION:6',
      `#EXT-X-TARGETDURATION:${Math.ceil(longest)}`,
      '#EXT-X-MEDIA-SEQUENCE:0',
      '#EXT-X-PLAYLIST-TYPE:VOD',
      '#EXT-X-INDEPENDENT-SEGMENTS',
      `#EXT-X-KEY:METHOD=AES-128,URI="/video/${hash}/key",IV=0x${this.iv(hash).toString('hex')}`,
      ...spans.flatMap((span, index) => [`#EXTINF:${span.duration.toFixed(6)},`, `/video/${hash}/${index}.m4s`]),
      '#EXT-X-ENDLIST',
      '',
    ].join('\n');
  }

  async segment(hash: string, index: number): Promise<Uint8Array | undefined> {
    const film = this.find(hash);
    const clip = await film.clip();
    if (index >= clip.spans(film.duration).length) return undefined;
    return this.segments.get(`${hash} ${index}`, async () => {
      const plain = await clip.segment(index, film.duration);
      const cipher = createCipheriv('aes-128-cbc', this.key(hash), this.iv(hash));
      return Buffer.concat([cipher.update(plain), cipher.final()]);
    });
  }

  /** The same for all segments of a film: clients do not count them. */
  private iv(hash: string): Buffer {
    return digest(`iv ${hash}`);
  }

  private find(hash: string): Film {
    const added = this.added.get(hash);
    if (added) return added;
    const { clip, duration } = playables.get(hash)!;
    return { clip: () => this.clip(clip), duration };
  }

  private clip(name: string): Promise<Clip> {
    const clip = this.clips.get(name) ?? Clip.read(readClip(name));
    this.clips.set(name, clip);
    return clip;
  }
}
