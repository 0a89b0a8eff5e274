import type { CallOptions } from './call';

/** Who gives playlists, and who gives what they name; the preferred ones first. */
export interface ContentServers {
  playlists: string[];
  segments: string[];
}

/** HLS for the player: the host fetches, decrypts and keeps what a playlist names. */
export interface Streams {
  /**
   * Brings what a player needs for the first picture of a playlist into the cache. Answers the bytes that the
   * cache holds of it.
   */
  prepare(source: string, options?: CallOptions): Promise<number>;
  /**
   * Fetches a film's playlist and saves it for its player; it plays too where the disk is full. Answers its path, and
   * which hosts were asked before and were not there.
   */
  fetch(hash: string, servers: ContentServers, options?: CallOptions): Promise<{ path: string; gone: string[] }>;
  /** Resolves once a film that plays could not be kept, since the disk is full. */
  whenDiskFull(options?: CallOptions): Promise<void>;
}

/** Where the playlist of a film is saved for its player, and which film one belongs to. */
export const savedPlaylist = {
  directory: '/external',
  pathOf: (hash: string): string => `/external/video_${encodeURIComponent(hash)}.m3u8`,
  hashOf(path: string): string | undefined {
    const [, hash] = /^\/external\/video_(.+)\.m3u8$/.exec(path) ?? [];
    return hash && decodeURIComponent(hash);
  },
};

/** The address that plays a playlist: a path of the phone or an address of the network. */
export const streamAddress = (source: string): string => `/_host/stream/${encodeURIComponent(source)}/index.m3u8`;

/** The HTTP status of a playlist or segment that arrived and cannot be read. */
export const damagedStatus = 422;

/** The HTTP status of a segment that nobody gives, while others come: a film goes on without it. */
export const lostStatus = 410;
