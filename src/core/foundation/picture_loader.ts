import { type PictureCache, type PictureSource, pictureAddress } from '@/platform/contract/pictures';
import { host } from '@/platform/host';
import { pictureSource } from './picture_source';

/** Addresses on the host of pictures that this page has shown; a list drawn anew shows them in its first frame. */
const ready = new Map<string, string>();
const mostReady = 3000;
const keyOf = ({ cache, address }: PictureSource) => `${cache} ${address}`;

/** A picture on the page. */
export interface PictureView {
  /** The phone runs out of memory: a picture out of sight lets go of what it shows. */
  release(): void;
  /** There may be a network again. */
  retry(): void;
}
const views = new Set<PictureView>();

export const PictureLoader = {
  known: (source: PictureSource): string | undefined => ready.get(keyOf(source)),

  /** The address from which an `<img>` loads the picture at once. */
  async load(source: PictureSource, signal?: AbortSignal): Promise<string> {
    const address = pictureAddress(await host.pictures.get(source, { signal }));
    if (ready.size >= mostReady) ready.delete(ready.keys().next().value!);
    ready.set(keyOf(source), address);
    return address;
  },

  /** Gives up what is kept of a picture: the next display fetches it. */
  async drop(cache: PictureCache, address: string): Promise<void> {
    ready.delete(keyOf({ cache, address }));
    await host.pictures.remove(cache, address);
  },

  /** Forgets the pictures whose address contains the text, so that the next display looks for them again. */
  forget(text: string): void {
    for (const key of ready.keys()) if (key.includes(text)) ready.delete(key);
    void host.pictures.forget(text).catch(() => {});
  },

  /** Answers the function that ends it. */
  join(view: PictureView): () => void {
    views.add(view);
    return () => views.delete(view);
  },

  /** Asks again for the pictures that could not be had. */
  retryFailed(): void {
    for (const view of [...views]) view.retry();
  },

  releaseMemory(): void {
    for (const view of [...views]) view.release();
    void host.pictures.forget('').catch(() => {});
  },
};

const cacheManager = (cache: PictureCache) => ({
  /** The phone's file of the picture, from the cache or freshly fetched; fails when it cannot be had. */
  async getSingleFile(address: string): Promise<string> {
    const source = pictureSource(address, cache);
    if (!source) throw new Error('There is no picture without an address');
    return host.pictures.get(source);
  },

  /** The next display fetches it again. */
  async removeFile(address: string): Promise<void> {
    const source = pictureSource(address, cache);
    if (source) await PictureLoader.drop(cache, source.address);
  },
});

/** Covers and other pictures; kept for a day. */
export const CryptImageCacheManager = cacheManager('image');
/** Avatars and splash pictures; kept for a week. */
export const CryptAvatarCacheManager = cacheManager('avatar');
