/**
 * The services that the client already calls and that have not been built yet. Whoever builds one writes it in a file
 * of its own and takes its stand-in out here; when this file is empty, it goes.
 */
import type { VideoModel } from '@/domain/models/video';
import type { JsonObject } from '@/domain/parse';
import { ToastService } from './toast/toast_service';

const nothing = () => {};
const nothingYet = async () => {};

// ---------- Downloads ----------

export class DownloadQueueService {
  static readonly instance = new DownloadQueueService();
  pauseAllForBackground = nothing;
  resumeAfterBackground = nothing;
}

export const DownloadTaskService = {
  startVideoDownloadTask: nothingYet,
  /** Puts a video into the queue, or a stopped one back; undefined when there is no download. */
  addVideoDownloadTask: async (_video: VideoModel, _ticketsLeft: number): Promise<JsonObject | undefined> => {
    ToastService.show('下载功能还在建设中');
    return undefined;
  },
};
export const M3u8FileCleaner = { cleanupStale: async () => 0 };

// ---------- Features ----------

export const LivePreloader = { startPreload: nothing };

export class GameRepository {}

class OverGames {
  constructor(readonly repository: GameRepository) {}
}
export class LoadGameHomeUseCase extends OverGames {}
export class ResolveGameEnterUrlUseCase extends OverGames {}
