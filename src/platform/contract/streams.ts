import type { CallOptions } from './call';

/** HLS for the player: the host fetches, decrypts and keeps what a playlist names. */
export interface Streams {
  /**
   * Brings what a player needs for the first picture of a playlist into the cache. Answers the bytes that the
   * cache holds of it.
   */
  prepare(source: string, options?: CallOptions): Promise<number>;
  /** Saves a playlist of the network for its player; it plays too where the disk is full. */
  keep(path: string, playlist: string): Promise<void>;
  /** Resolves once a film that plays could not be kept, since the disk is full. */
  whenDiskFull(options?: CallOptions): Promise<void>;
}

/**
 * Heads the line of a saved playlist that names the hosts which serve the same segments, the preferred one first.
 * Other players take the line for a comment.
 */
export const contentHostsTag = '#CONTENT-HOSTS:';

/** A published playlist with the whole addresses of what it names; the hosts stand in for each other. */
export const withContentHosts = (playlist: string, hosts: readonly string[]): string =>
  `${playlist.replaceAll('/video/', `${hosts[0] ?? ''}video/`).trimEnd()}\n${contentHostsTag}${hosts.join(' ')}\n`;

/** The address that plays a playlist: a path of the phone or an address of the network. */
export const streamAddress = (source: string): string => `/_host/stream/${encodeURIComponent(source)}/index.m3u8`;

/** The HTTP status of a playlist or segment that arrived and cannot be read. */
export const damagedStatus = 422;
