import type { CallOptions } from './call';

/** Protected pictures are kept for a day, avatars and splash pictures for a week. */
export type PictureCache = 'image' | 'avatar';

export interface PictureSource {
  cache: PictureCache;
  address: string;
  /** Gives the same picture while the address does not answer. */
  backup?: string;
}

/**
 * Pictures come here to be fetched, decrypted and kept; the page then loads them from an address of the host.
 * So a slow one never holds one of the few connections that a browser opens to the host.
 */
export interface Pictures {
  /** Makes the picture ready to be loaded, from the cache or freshly fetched; answers its name for `pictureAddress`. */
  get(source: PictureSource, options?: CallOptions): Promise<string>;
  /** The same as a file of the phone. */
  file(source: PictureSource, options?: CallOptions): Promise<string>;
  remove(cache: PictureCache, address: string): Promise<void>;
  /** Drops what the memory holds of pictures whose address contains the text. */
  forget(text: string): Promise<void>;
  /** How many bytes of decrypted pictures the memory may hold; a smaller number takes effect at once. */
  holdInMemory(bytes: number): Promise<void>;
}

/** The address under which the page loads a picture that `get` has answered. It never changes its content. */
export const pictureAddress = (name: string): string => `/_host/picture/${name}`;

/**
 * Where the page finds a picture that may not be here yet: the answer waits for it. Only for a few at a time, and
 * with a new number each time, since a browser takes what an address has once given for its content.
 */
export const freshPictureAddress = (source: PictureSource, number: number): string =>
  `/_host/picture/${number}/${encodeURIComponent(JSON.stringify(source))}`;
