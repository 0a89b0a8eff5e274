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
  /** Answers the file of the picture, from the cache or freshly fetched. */
  get(source: PictureSource, options?: CallOptions): Promise<string>;
  remove(cache: PictureCache, address: string): Promise<void>;
  /** Drops what the memory holds of pictures whose address contains the text. */
  forget(text: string): Promise<void>;
  /** How many bytes of decrypted pictures the memory may hold; a smaller number takes effect at once. */
  holdInMemory(bytes: number): Promise<void>;
}

/** The address under which the page loads a picture that `get` has answered. It never changes its content. */
export const pictureAddress = (file: string): string => `/_host/picture/${file.split('/').at(-1)}`;
