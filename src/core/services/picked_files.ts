import type { PickedFile } from '@/platform/contract/phone';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { navigator } from '../router/navigator';

const place = '/temporary/picked';
/** Each has a directory of its own. */
const copy = /^\/temporary\/picked\/[^/]+(?=\/)/;

/** Removes the copy once it has been sent, or is not wanted any more. */
async function forget({ path }: PickedFile): Promise<void> {
  const [directory] = copy.exec(path) ?? [];
  if (directory) await host.files.remove(directory).catch(() => {});
}

/** What people pick on a page lies on this phone a second time, for as long as that page is open. */
export const PickedFiles = {
  async pictures(wish?: Parameters<typeof phone.pickPictures>[0]): Promise<PickedFile[]> {
    const page = navigator.topPage;
    const files = await phone.pickPictures(wish);
    void page?.result.finally(() => files.forEach(forget));
    return files;
  },

  async video(wish?: Parameters<typeof phone.pickVideo>[0]): Promise<PickedFile | null> {
    const page = navigator.topPage;
    const file = await phone.pickVideo(wish);
    if (file) void page?.result.finally(() => forget(file));
    return file;
  },

  forget,

  /** Those of an earlier start, which nobody came back for. */
  async removeOld(): Promise<void> {
    for (const { path, modified } of await host.files.list(place))
      if (modified < performance.timeOrigin) await host.files.remove(path);
  },
};
