/*
 * Steers the download queue as a whole and sums it up for display. Tasks are read from
 * `DownloadStore`, and orders go to the host; the lists here are never changed directly, so the
 * effect of an order shows once the host reports it. Two kinds of pause exist side by side: the
 * person's own, remembered in `isAllPaused`, and the one for mobile data, which leaves that flag
 * alone. `followNetwork` has to run before the network rule is kept.
 */
import { Store, ValueNotifier } from '@/core/state/notifier';
import { FormatUtils } from '@/core/utils/format_utils';
import {
  type DownloadSettings,
  DownloadState,
  usualDownloadSettings,
  type VideoDownloadTask,
} from '@/platform/contract/downloads';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { DownloadStore } from './download_store';

const { queued, running, done, paused, failed } = DownloadState;
/**
 * Filters the list as it stands at the moment of the call. Until the host has told of its tasks
 * the list is empty, so counts are 0 and orders name no ids.
 */
const tasksWith = (...codes: number[]): VideoDownloadTask[] =>
  DownloadStore.videoDownloadTaskList.filter(({ state_code }) => codes.includes(state_code));
const idsOf = (tasks: readonly VideoDownloadTask[]) => tasks.map(({ id }) => id);

/** What can be done with the whole queue. */
export class DownloadQueueService {
  static readonly instance = new DownloadQueueService();
  /** Somebody has stopped everything and not let it go on since. */
  readonly isAllPaused = new ValueNotifier(false);
  /** As the host keeps them; read before they are shown. */
  readonly settings = new Store<DownloadSettings>(usualDownloadSettings);

  async readSettings(): Promise<void> {
    this.settings.set(await host.downloads.settings());
  }

  change(settings: Partial<DownloadSettings>): void {
    // Set here first, so subscribers, among them the network rule, react without waiting for the
    // host. If the host fails, the value shown here stays.
    this.settings.set(settings);
    void host.downloads.change(settings).catch(() => {});
  }

  /** Begins to keep to `wifiOnly`. */
  async followNetwork(): Promise<void> {
    // Read before subscribing, or the first decision would rest on the usual settings instead of
    // the kept ones. Call this once: each call adds two subscriptions that are not dropped here.
    await this.readSettings();
    const follow = () => (this.isTooDear ? this.pauseAllForBackground() : this.resumeAfterBackground());
    this.settings.subscribe(follow);
    phone.connectivity.subscribe(follow);
    follow();
  }

  private get isTooDear(): boolean {
    // Only 'mobile' counts as dear; with any other value downloads may go on.
    return this.settings.state.wifiOnly && phone.connectivity.value === 'mobile';
  }

  get completedCount(): number {
    return tasksWith(done).length;
  }

  get pendingCount(): number {
    return tasksWith(queued).length;
  }

  get downloadingCount(): number {
    return tasksWith(running).length;
  }

  get failedCount(): number {
    return tasksWith(failed).length;
  }

  get hasActiveDownloads(): boolean {
    return tasksWith(queued, running).length > 0;
  }

  /** Everything that could go on stands still: so it is after a start, too. */
  get canResume(): boolean {
    // With two paused tasks and none queued or running this is true, even though the flag starts
    // as false; one running task beside them makes it false, unless everything was paused by hand.
    return this.isAllPaused.value || (!this.hasActiveDownloads && tasksWith(paused, failed).length > 0);
  }

  /** The queue in one line. */
  getStatusDescription(): string {
    const { downloadingCount, pendingCount, failedCount, completedCount } = this;
    // The order decides: with two failed and three paused tasks the line speaks of the failed
    // ones. When `canResume` is reached, nothing is running, queued or failed, so it can only mean
    // paused tasks.
    if (this.isAllPaused.value) return '已暂停所有下载';
    if (downloadingCount > 0) return `正在下载 ${downloadingCount} 个，等待 ${pendingCount} 个`;
    if (pendingCount > 0) return `${pendingCount} 个任务等待下载`;
    if (failedCount > 0) return `${failedCount} 个任务下载失败`;
    if (this.canResume) return '已暂停所有下载';
    return completedCount < 1 ? '暂无下载任务' : `已完成 ${completedCount} 个下载`;
  }

  getTotalDownloadedSize(): number {
    return tasksWith(done).reduce((sum, { size }) => sum + size, 0);
  }

  getFormattedTotalSize(): string {
    return FormatUtils.formatFileSize(this.getTotalDownloadedSize());
  }

  async pauseAll(): Promise<void> {
    // Set before the host answers, so the status changes at once; it also stays set if the host
    // refuses, and that error goes to the caller.
    this.isAllPaused.value = true;
    await host.downloads.pause(idsOf(tasksWith(queued, running)));
  }

  /** What has failed is tried again, too. */
  async resumeAll(): Promise<void> {
    this.isAllPaused.value = false;
    await host.downloads.resume(idsOf(tasksWith(paused, failed)));
  }

  retryAllFailed = (): Promise<void> => host.downloads.resume(idsOf(tasksWith(failed)));
  clearFailed = (): Promise<string[]> => host.downloads.remove(idsOf(tasksWith(failed)));
  clearCompleted = (): Promise<string[]> => host.downloads.remove(idsOf(tasksWith(done)));
  /** Before whatever still waits. */
  moveToTop = (id: string): Promise<void> => host.downloads.move(id, 'top');
  moveUp = (id: string): Promise<void> => host.downloads.move(id, 'up');
  moveDown = (id: string): Promise<void> => host.downloads.move(id, 'down');
  moveToBottom = (id: string): Promise<void> => host.downloads.move(id, 'bottom');

  pauseAllForBackground(): void {
    // Names no tasks, unlike `pauseAll`: which ones stop is left to the host.
    void host.downloads.pauseForBackground().catch(() => {});
  }

  resumeAfterBackground(): void {
    // Checked here as well as in `followNetwork`, because others may call this directly, and on
    // mobile data it would undo the pause.
    if (!this.isTooDear) void host.downloads.resumeAfterBackground().catch(() => {});
  }
}
