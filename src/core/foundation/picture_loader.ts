import { fileAddress, isPhoneFile } from '@/platform/contract/files';
import {
  freshPictureAddress,
  type PictureCache,
  type PictureSource,
  pictureAddress,
} from '@/platform/contract/pictures';
import { host } from '@/platform/host';
import { pictureSource } from './picture_source';

/** Addresses on the host of pictures that this page has shown; a list drawn anew shows them in its first frame. */
const ready = new Map<string, string>();
const mostReady = 3000;
/** Those that could not be had: what stands in for them is there from the first frame, while they are looked for again. */
const missing = new Set<string>();
const keyOf = ({ cache, address }: PictureSource) => `${cache} ${address}`;

function remember(source: PictureSource, address: string): string {
  if (ready.size >= mostReady) ready.delete(ready.keys().next().value!);
  ready.set(keyOf(source), address);
  missing.delete(keyOf(source));
  return address;
}

/**
 * On the short way one request does everything, but it holds one of the few connections that a browser opens to the
 * host: few pictures take it, and none for long.
 */
const mostOnShortWay = 3;
const patience = 1000;
/** The host hears of the other way before this one ends, so that the fetch goes on. */
const overlap = 200;
let onShortWay = 0;
let shortWays = 0;

/** False when the picture did not come, or not soon enough. */
async function takeShortWay(img: HTMLImageElement, source: PictureSource, signal?: AbortSignal): Promise<boolean> {
  onShortWay++;
  const address = freshPictureAddress(source, ++shortWays);
  const over = new AbortController();
  const hasCome = await new Promise<boolean>((resolve) => {
    const listen = { signal: over.signal };
    img.addEventListener('load', () => resolve(true), listen);
    img.addEventListener('error', () => resolve(false), listen);
    signal?.addEventListener('abort', () => resolve(false), listen);
    setTimeout(resolve, patience, false);
    img.src = address;
  });
  over.abort();
  onShortWay--;
  const leave = () => {
    if (img.getAttribute('src') === address && !img.complete) img.removeAttribute('src');
  };
  if (hasCome) remember(source, address);
  else if (signal?.aborted) leave();
  else setTimeout(leave, overlap);
  return hasCome;
}

/** A picture on the page. */
export interface PictureView {
  /** The phone runs out of memory: a picture out of sight lets go of what it shows. */
  release(): void;
  /** There may be a network again: asks for the picture if it is in sight and was not to be had. Answers whether it did. */
  retry(): boolean;
}
const views = new Set<PictureView>();

const retryEvery = 5_000;
let isRetryPlanned = false;

export const PictureLoader = {
  known: (source: PictureSource): string | undefined => ready.get(keyOf(source)),
  isMissing: (source: PictureSource): boolean => missing.has(keyOf(source)),
  setMissing: (source: PictureSource): unknown => missing.add(keyOf(source)),

  /** The address from which an `<img>` loads the picture at once. */
  async load(source: PictureSource, signal?: AbortSignal): Promise<string> {
    const isFile = isPhoneFile(source.address);
    return remember(
      source,
      isFile ? fileAddress(source.address) : pictureAddress(await host.pictures.get(source, { signal })),
    );
  },

  /** Gives the picture to an element, on the shortest way while that is free. */
  async showIn(img: HTMLImageElement, source: PictureSource, signal?: AbortSignal): Promise<void> {
    const isShort = onShortWay < mostOnShortWay && !isPhoneFile(source.address);
    if (isShort && (await takeShortWay(img, source, signal))) return;
    signal?.throwIfAborted();
    const address = await PictureLoader.load(source, signal);
    signal?.throwIfAborted();
    img.src = address;
  },

  /** Gives up what is kept of a picture: the next display fetches it. */
  async drop(cache: PictureCache, address: string): Promise<void> {
    ready.delete(keyOf({ cache, address }));
    if (!isPhoneFile(address)) await host.pictures.remove(cache, address);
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

  /** A picture did not come although there may be one: now and then one asks for all of them, each in its turn. */
  retryLater(): void {
    if (isRetryPlanned) return;
    isRetryPlanned = true;
    setTimeout(() => {
      isRetryPlanned = false;
      const asking = [...views].find((view) => view.retry());
      if (asking && views.delete(asking)) views.add(asking);
    }, retryEvery);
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
    return isPhoneFile(source.address) ? source.address : host.pictures.file(source);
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
