import { coverPath } from '@/core/foundation/picture_source';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { CDNService } from '@/core/services/cdn_service';
import { countDownload } from '@/core/services/daily_quotas';
import { NetworkAdaptiveService } from '@/core/services/device/network_adaptive_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { isBought } from '@/core/state/viewer_marks';
import { watch } from '@/core/state/watched';
import { appLog } from '@/core/utils/log_service';
import { isShort, type VideoModel } from '@/domain/models/video';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { DownloadState } from '@/platform/contract/downloads';
import { host } from '@/platform/host';
import { DownloadQueueService } from './download_queue_service';
import { DownloadStore } from './download_store';

const manyTickets = 100;

/** Tells the host from whom films are fetched; without that it fetches nothing. */
async function configure(): Promise<void> {
  const servers = CDNService.contentServers();
  if (servers.playlists.length === 0) return;
  await host.downloads.configure({ servers });
  // Only files that are no streams come in ranges, and only for them the network is worth measuring.
  await DownloadStore.ready();
  if (DownloadStore.videoDownloadTaskList.every(({ video_url }) => video_url.startsWith('m3u8:'))) return;
  await host.downloads.configure({ servers, pace: await NetworkAdaptiveService.instance.getOptimalConfig() });
}

export const DownloadTaskService = {
  /** The queue goes on whenever a page is open; so does what the last one paused when it went. */
  async startVideoDownloadTask(): Promise<void> {
    watch(ServerConfig, () => void configure().catch(() => {}));
    await configure();
    await DownloadQueueService.instance.followNetwork();
  },

  /** Puts a video into the queue; false when it is there already or can't be had. `remaining` includes this one. */
  async addVideoDownloadTask(video: VideoModel, remaining: number): Promise<boolean> {
    const { hash, title, duration, image } = video;
    if (hash === '' || /[/\\]|^\.\.?$/.test(hash)) {
      ToastService.show('该视频暂不支持下载');
      return false;
    }
    const long = !isShort(video);
    const isNew = await host.downloads.add({
      id: hash,
      title,
      duration: duration * 1000,
      video_url: `m3u8:${hash}`,
      cover_url: (image.startsWith('http') ? '' : CDNService.getActive('res_server')) + coverPath(image),
      islongvideo: long,
    });
    const unlimited = UserSessionService.isVip() ? '，您可无限次下载' : '';
    const tickets = remaining < manyTickets ? `，今日剩余下载券${remaining - 1}张` : unlimited;
    const list = { text: '下载列表', run: () => void navigator.push('/my/download', { long }) };
    ToastService.show(isNew ? `已加入下载列队${tickets}` : '该视频已下载过', { length: 'long', action: list });
    return isNew;
  },
};

const offerMembership = (text: string, yes: string): void =>
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), { text, yes });

const asking = new Set<string>();

/** What the download button of a player does: downloads the video, goes on with it, or shows where it lies. */
export async function requestDownload(video: VideoModel): Promise<void> {
  if (!UserSessionService.checkLogin(() => void requestDownload(video)) || asking.has(video.hash)) return;
  asking.add(video.hash);
  try {
    await DownloadStore.ready();
    const task = DownloadStore.videoDownloadTaskList.find(({ id }) => id === video.hash);
    if (task?.state_code === DownloadState.done) return void navigator.push('/my/download', { long: task.islongvideo });
    // A download that was begun has already had its ticket.
    if (task) {
      const stood = task.state_code === DownloadState.paused || task.state_code === DownloadState.failed;
      if (stood) ToastService.show('已重新加入下载列队');
      return await host.downloads.resume([task.id]);
    }
    if (video.price > 0 && !isBought(video)) return ToastService.show('购买本片才可以下载');

    const tickets = UserSessionService.canDownloadCount();
    if (tickets > 0) {
      if (await DownloadTaskService.addVideoDownloadTask(video, tickets)) countDownload();
    } else if (UserSessionService.isVip()) offerMembership('今日下载券已用完，升级VIP每日可获得更多下载券', '升级VIP');
    else offerMembership('该视频仅VIP用户可下载', '立即开通');
  } catch (error) {
    appLog(`[Downloads] ${error}`);
    ToastService.error('下载没有开始，请稍后重试');
  } finally {
    asking.delete(video.hash);
  }
}
