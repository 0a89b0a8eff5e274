import { ChannelModule } from '@/domain/models/channel';
import { parseList } from '@/domain/parse';
import { KxImagePreloader } from '../foundation/kx_image_preloader';
import { coverPath } from '../foundation/picture_source';
import { CatalogCache } from '../globals/catalog_cache';
import { LocalStorage } from '../storage/local_storage';
import { OtherAPI } from './api/api_other';

type Answer = Awaited<ReturnType<typeof OtherAPI.getChannelModules>>;

const lastKey = 'startup_opening_channel';

let ahead: { channel: number; answer: Promise<Answer> } | undefined;

const ask = (channel: number): void => {
  ahead = { channel, answer: OtherAPI.getChannelModules(channel, 1) };
};

/** The channel that the home opens on. */
export const OpeningChannel = {
  /** Asks for the one of the last start, which it most likely is again; resolves once that is under way. */
  async fetchLikely(): Promise<void> {
    ahead = undefined;
    const channel = Number(await LocalStorage.get(lastKey).catch(() => null));
    if (channel > 0) ask(channel);
  },

  /** Asks as soon as the start knows which one it is. */
  fetchAhead(): void {
    const first = CatalogCache.longVideoCategorys.find((tab) => tab.isSystemDefault);
    if (!first || first.refChannelId === ahead?.channel) return;
    ask(first.refChannelId);
    void LocalStorage.save(lastKey, String(first.refChannelId)).catch(() => {});
  },

  /** While something else is shown before the home. */
  preloadCovers(): void {
    void ahead?.answer.then(({ data }) => {
      const [floor] = parseList(data?.list, ChannelModule.fromJson, () => {});
      KxImagePreloader.preloadBatch(floor?.videos.map(({ image }) => coverPath(image, 2)) ?? []);
    });
  },

  /** What was fetched ahead, once; a failure is asked for anew. */
  async modules(channel: number, page: number): Promise<Answer> {
    const known = page === 1 && ahead?.channel === channel ? ahead : undefined;
    if (known) ahead = undefined;
    const fetched = await known?.answer;
    return fetched?.code === 1 ? fetched : OtherAPI.getChannelModules(channel, page);
  },
};
