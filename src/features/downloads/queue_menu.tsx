/*
 * Builds the menu for the whole queue from its present state and runs what was picked. Each entry
 * carries a function as its value, so `choose` decides only which one runs. The two entries that
 * delete go through `confirmClear`, which asks first and then reports files that stayed behind.
 */
import { CircleCheckBig, CircleX, Pause, Play, RefreshCw, Settings } from 'lucide-react';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { choose, type SheetChoice } from '@/kit/dialogs/sheet';
import { ToastService } from '@/kit/toast/toast_service';
import { DownloadQueueService } from '@/shared/downloads/download_queue_service';
import { showDownloadSettings } from './download_settings';

const { instance: queue } = DownloadQueueService;

function confirmClear(title: string, text: string, clear: () => Promise<string[]>): void {
  const run = async () => {
    // The answer lists what could not be deleted. An empty list ends silently; with 2 left, the
    // message names 2 files.
    const left = await runWithLoading('正在删除...', clear);
    if (left.length > 0) ToastService.error(`${left.length} 个文件无法删除`);
  };
  void KxDialog.showCustomDialog(() => void run(), { title, text, yes: '清除' });
}

/** What can be done with all downloads at once. */
export async function showQueueMenu(): Promise<void> {
  // Counts are taken once, when the menu opens. Labels and questions keep these numbers even if
  // the queue moves on meanwhile.
  const { failedCount: failed, completedCount: completed } = queue;
  const choices: SheetChoice<() => unknown>[] = [
    queue.canResume
      ? { label: '继续所有下载', icon: Play, hue: 'var(--brand)', value: () => queue.resumeAll() }
      : { label: '暂停所有下载', icon: Pause, hue: 'var(--brand)', value: () => queue.pauseAll() },
  ];
  if (failed > 0)
    choices.push({
      label: `重试所有失败 (${failed})`,
      icon: RefreshCw,
      hue: 'var(--wait)',
      value: queue.retryAllFailed,
    });
  if (completed > 0)
    choices.push({
      label: `清除已完成 (${completed})`,
      note: `释放 ${queue.getFormattedTotalSize()} 空间`,
      icon: CircleCheckBig,
      hue: 'var(--good)',
      // Nothing is deleted on picking this entry. It opens the question, and the method is handed
      // on for the time after the answer.
      value: () =>
        confirmClear(
          '清除已完成',
          `确定要清除 ${completed} 个已完成的下载任务吗？\n\n这将删除已下载的视频文件。`,
          queue.clearCompleted,
        ),
    });
  if (failed > 0)
    choices.push({
      label: `清除所有失败 (${failed})`,
      icon: CircleX,
      hue: 'var(--brand)',
      // `clearFailed` is passed as a bare reference, like `clearCompleted` and `retryAllFailed`,
      // so these must work without being called on `queue`.
      value: () => confirmClear('清除失败任务', `确定要清除 ${failed} 个失败的下载任务吗？`, queue.clearFailed),
    });
  choices.push({ label: '下载设置', icon: Settings, value: showDownloadSettings });
  const run = await choose(queue.getStatusDescription(), choices);
  // Without a pick there is no function, and the menu ends without doing anything.
  await run?.();
}
