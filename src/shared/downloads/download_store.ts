import { Store } from '@/core/state/notifier';
import { useStore } from '@/core/state/use_store';
import { appLog } from '@/core/utils/log_service';
import { wait } from '@/core/utils/wait';
import type { VideoDownloadTask } from '@/platform/contract/downloads';
import { host } from '@/platform/host';

interface Queue {
  /** Undefined until the host has told; in the order in which they are worked on. */
  tasks: readonly VideoDownloadTask[] | undefined;
}

const again = 1_000;

/** The downloads of this device, as the host tells of them. */
class Downloads extends Store<Queue> {
  private isWatching = false;

  constructor() {
    super({ tasks: undefined });
  }

  get videoDownloadTaskList(): readonly VideoDownloadTask[] {
    return this.state.tasks ?? [];
  }

  /** Listens from now on, also to a host that was started anew. */
  watch(): void {
    if (this.isWatching) return;
    this.isWatching = true;
    void this.follow();
  }

  /** Resolves once the queue is known. */
  async ready(): Promise<void> {
    this.watch();
    if (this.state.tasks) return;
    await new Promise<void>((resolve) => {
      const stop = this.subscribe(() => {
        stop();
        resolve();
      });
    });
  }

  private async follow(): Promise<void> {
    for (;;) {
      try {
        await host.downloads.watch({ onChange: (tasks) => this.set({ tasks }) });
      } catch (error) {
        appLog(`[Downloads] 下载列表中断: ${error}`);
      }
      await wait(again);
    }
  }
}

export const DownloadStore = new Downloads();

/** The download of this video; undefined when there is none. */
export function useDownload(id: string): VideoDownloadTask | undefined {
  DownloadStore.watch();
  return useStore(DownloadStore, () => DownloadStore.videoDownloadTaskList.find((task) => task.id === id));
}
