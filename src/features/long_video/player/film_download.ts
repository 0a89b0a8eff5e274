/*
 * Answers two questions about a film: how its download stands, and what should happen when the
 * viewer asks for it. downloadOf reads the shared task list in DownloadStore by the film's hash.
 * requestDownload uses that state first and then passes through login, purchase and ticket checks,
 * each of which may end the request, before a task is added.
 */
import { DownloadStore } from '@/core/globals/download_store';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { viewerMarks } from '@/core/state/viewer_marks';
import type { VideoModel } from '@/domain/models/video';
import { KxDialog } from '@/shared/dialogs/kx_dialog';
import { DownloadTaskService } from '@/shared/not_yet';
import { ToastService } from '@/shared/toast/toast_service';

export const TaskState = { queued: 0, running: 1, done: 2, paused: -1, failed: -2 } as const;

/**
 * Undefined means that no task has this hash, which requestDownload treats differently from a task
 * that is paused or failed.
 */
export function downloadOf({ hash }: VideoModel): { state: number; part: number } | undefined {
  const task = DownloadStore.videoDownloadTaskList.find(({ id }) => id === hash);
  return task && { state: Number(task.state_code), part: Number(task.process) };
}

const offerMembership = (text: string, yes: string): void =>
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), { text, yes });

/** Downloads a film, goes on with one that stands still, or shows where it lies. */
export async function requestDownload(video: VideoModel): Promise<void> {
  // The callback repeats the whole request, so every check runs afresh.
  if (!UserSessionService.checkLogin(() => void requestDownload(video))) return;
  const state = downloadOf(video)?.state;
  if (state === TaskState.done) return void navigator.push('/my/download');
  if (state === TaskState.queued || state === TaskState.running) return;
  // A mark set in the app wins over is_buy, which counts only when there is no mark.
  const isBought = viewerMarks.get(`bought video ${video.id}`) ?? video.ext_info.is_buy;
  if (video.price > 0 && !isBought) return ToastService.show('购买本片才可以下载');
  if (video.hash === '') return ToastService.show('该视频暂不支持下载');

  // A download that was begun has already had its ticket.
  const tickets = UserSessionService.canDownloadCount();
  // A paused or failed task passes even with 0 tickets, since its state is defined.
  if (state === undefined && tickets === 0) {
    if (UserSessionService.isVip()) offerMembership('今日下载券已用完，升级VIP每日可获得更多下载券', '升级VIP');
    else offerMembership('该视频仅VIP用户可下载，开通VIP即可缓存到本地', '立即开通');
    return;
  }
  await DownloadTaskService.addVideoDownloadTask(video, tickets);
}
