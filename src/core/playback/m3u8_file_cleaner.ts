import { savedPlaylist } from '@/platform/contract/streams';
import { host } from '@/platform/host';

const staleAfter = 24 * 60 * 60_000;

/** The playlists that playing leaves behind. */
export const M3u8FileCleaner = {
  /** Removes those of yesterday; answers how many there were. */
  async cleanupStale(): Promise<number> {
    try {
      const stale = (await host.files.list(savedPlaylist.directory)).filter(
        ({ path, modified }) => savedPlaylist.hashOf(path) && Date.now() - modified > staleAfter,
      );
      for (const { path } of stale) await host.files.remove(path);
      return stale.length;
    } catch {
      return 0;
    }
  },
};
