import { reasonOf } from '@/core/errors/reason_of';
import { navigator } from '@/core/router/navigator';
import { PlatformFailure } from '@/platform/contract/failure';
import type { PickedFile } from '@/platform/contract/phone';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { KxDialog } from '../dialogs/kx_dialog';
import { runWithLoading } from '../dialogs/loading_dialog';
import { ToastService } from '../toast/toast_service';

const place = '/temporary/picked';
/** Each has a directory of its own. */
const copy = /^\/temporary\/picked\/[^/]+(?=\/)/;
const sendings = new Set<Promise<unknown>>();

interface Said {
  /** While the files are made ready. Nothing else can be touched meanwhile, so that none comes too late. */
  loading?: string;
  /** Stands before the reason why there is no file. */
  failure?: string;
}

/** Removes the copy once it has been sent, or is not wanted any more. */
async function forget({ path }: PickedFile): Promise<void> {
  const [directory] = copy.exec(path) ?? [];
  if (directory) await host.files.remove(directory).catch(() => {});
}

/** Lets the phone give files; whatever goes wrong is said. They go with the page on which they were picked. */
async function pick(
  ask: (onChosen: () => void) => Promise<PickedFile[]>,
  { loading = '正在处理图片...', failure = '选择图片失败' }: Said,
): Promise<PickedFile[]> {
  const page = navigator.topPage;
  try {
    const files = await new Promise<PickedFile[]>((resolve, reject) => {
      const coming: Promise<PickedFile[]> = ask(() => resolve(runWithLoading(loading, () => coming)));
      coming.catch(reject);
    });
    void page?.result.finally(async () => {
      while (sendings.size > 0) await Promise.allSettled(sendings);
      files.forEach(forget);
    });
    return files;
  } catch (error) {
    void sayWhy(failure, error);
    return [];
  }
}

/** To a closed camera belongs the way to where it is opened. */
async function sayWhy(failure: string, error: unknown): Promise<void> {
  if (!(error instanceof PlatformFailure && error.kind === 'refused'))
    return ToastService.error(`${failure}: ${reasonOf(error)}`);
  const question = { title: '无法使用相机', text: `${failure}: 请在系统设置中开启相机权限`, yes: '去设置' };
  if (await KxDialog.ask(question)) phone.openSettings();
}

type FaultOf = (picture: Pick<PickedFile, 'type' | 'size'>) => string | undefined;
type Wish = Omit<NonNullable<Parameters<typeof phone.pickPictures>[0]>, 'fits'> & { faultOf?: FaultOf };

/** What people pick on a page lies on this phone a second time, for as long as that page is open. */
export const PickedFiles = {
  /** `faultOf` tells why a picture is of no use: that is said, and it takes nobody's place. */
  async pictures({ faultOf, ...wish }: Wish = {}, said: Said = {}): Promise<PickedFile[]> {
    const faults = new Set<string>();
    const fits = (picture: Parameters<FaultOf>[0]) => {
      const fault = faultOf?.(picture);
      if (fault) faults.add(fault);
      return !fault;
    };
    const unreadable: string[] = [];
    const onUnreadable = (name: string) => unreadable.push(name);
    const onTooMany = () => ToastService.show(`最多只能选择${wish.limit}张图片`);
    const ask = (onChosen: () => void) => phone.pickPictures({ ...wish, fits, onChosen, onUnreadable, onTooMany });
    const files = await pick(ask, said);
    for (const fault of faults) ToastService.error(fault);
    if (unreadable.length > 0) ToastService.error(`无法读取图片: ${unreadable.join('、')}`);
    return files;
  },

  async video(wish: Parameters<typeof phone.pickVideo>[0] = {}, said: Said = {}): Promise<PickedFile | undefined> {
    const ask = async (onChosen: () => void) =>
      [await phone.pickVideo({ ...wish, onChosen })].filter((film) => film !== null);
    const [film] = await pick(ask, { loading: '正在检查视频...', failure: '选择视频失败', ...said });
    return film;
  },

  forget,

  /** Their copies stay until the work is done, also when their page is closed meanwhile. */
  async sending<T>(work: () => Promise<T>): Promise<T> {
    const sent = work();
    sendings.add(sent);
    try {
      return await sent;
    } finally {
      sendings.delete(sent);
    }
  },

  /** Those of an earlier start, which nobody came back for. */
  async removeOld(): Promise<void> {
    for (const { path, modified } of await host.files.list(place))
      if (modified < performance.timeOrigin) await host.files.remove(path);
  },
};
