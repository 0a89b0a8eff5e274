import { ChannelModule } from '@/domain/models/channel';
import { parseList } from '@/domain/parse';
import { KxImagePreloader } from '../foundation/kx_image_preloader';
import { coverPath } from '../foundation/picture_source';
import { CatalogCache } from '../globals/catalog_cache';
import { OtherAPI } from './api/api_other';

type Answer = Awaited<ReturnType<typeof OtherAPI.getChannelModules>>;

let ahead: { channel: number; answer: Promise<Answer> } | undefined;

/** The channel that the home opens on. It is asked for as soon as the start knows which one that is. */
export const OpeningChannel = {
  fetchAhead(): void {
    const first = CatalogCache.longVideoCategorys.find((tab) => tab.isSystemDefault);
    if (!first) return;
    ahead = { channel: first.refChannelId, answer: OtherAPI.getChannelModules(first.refChannelId, 1) };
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
