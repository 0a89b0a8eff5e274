/*
 * Turns the file name of a download into a playing film and keeps either the player or a failure
 * text for the page. `open` finds the path, wraps it in a `Film` that makes the player on request,
 * and publishes that player. The player's full screen state then decides when the page closes.
 * Since most steps wait, `disposed` is looked at after them before anything further is done.
 */
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import { Film } from '@/shared/player/film';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';

interface DownloadPlayerState {
  player: LongFormVideoController | undefined;
  /** Why nothing plays. */
  failure: string;
}

const buffer = { min: 5_000, max: 30_000, beforePlayback: 1_500, afterRebuffer: 3_000 };
/** The phone turns back before the page goes. */
const closesAfter = 500;

/** One downloaded film. It needs no network. */
export class DownloadPlayerController extends Store<DownloadPlayerState> {
  private film: Film<LongFormVideoController> | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly close: () => void) {
    super({ player: undefined, failure: '' });
  }

  async open(filename: string | undefined): Promise<void> {
    if (!filename) return this.close();
    appLog(`[离线播放器] 文件: ${filename}`);
    // Null and a failure are kept apart: null means that no address came back, while a rejection
    // is logged here and leads to the other text below.
    const path = await addressOf(filename).catch((error: unknown) => appLog(`[离线播放器] 初始化错误: ${error}`));
    // The page may have gone while the path was looked up. A film made now would be missed by
    // `dispose`, which has already run.
    if (this.disposed) return;
    if (!path) return this.set({ failure: path === null ? '无法启动播放服务' : '播放器初始化失败' });
    const film = new Film({ path }, () => this.makePlayer(path));
    this.film = film;
    await film.play();
    if (!this.disposed) this.set({ player: film.state.player });
  }

  override dispose(): void {
    if (this.disposed) return;
    clearTimeout(this.timer);
    this.film?.dispose();
    // Asked for with plain files too, where nothing was served; a failure is ignored because the
    // page is going anyway.
    void host.downloads.stopServing().catch(() => {});
    super.dispose();
  }

  private makePlayer(path: string): LongFormVideoController {
    const player = new LongFormVideoController({ path, controls: 'gestures', fullScreen: 'as the film', buffer });
    player.ready.then(
      () => !this.disposed && player.enterFullScreen(),
      (error: unknown) => {
        appLog(`[离线播放器] 加载错误: ${error}`);
        this.set({ failure: '视频加载失败' });
      },
    );
    // Full screen counts as left only after it was once entered. For the values false, true,
    // false, the first does nothing, the second sets the flag, and the third pauses the film and
    // closes the page.
    let wasLarge = false;
    player.isFullScreen.subscribe(() => {
      if (player.isFullScreen.value) wasLarge = true;
      else if (wasLarge && !this.disposed) {
        void player.pause();
        // Waits 500 ms before closing. The timer is kept so that `dispose` can cancel it if the
        // page goes earlier by another way.
        this.timer = setTimeout(this.close, closesAfter);
      }
    });
    return player;
  }
}

/** Films in segments are served as the streams they were; others are files. Null when there is no such film. */
async function addressOf(filename: string): Promise<string | null> {
  if (!filename.toLowerCase().endsWith('.m3u8')) return filename;
  // The folder is served, not the playlist alone: `films/7/index.m3u8` asks for `films/7`.
  return host.downloads.serve(filename.slice(0, filename.lastIndexOf('/')));
}
