import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { ServerConfig } from '@/core/globals/server_config';
import { loadHls } from '@/core/playback/engine/feed';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { AppConfig } from '@/domain/models/app_config';
import { installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { startPhone } from '@/platform/page/start_phone';
import { installSettings } from '@/platform/settings';
import { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';
import { PlatformVideoPlayerWidget } from '@/shared/player/short_form/platform_video_player_widget';

const start = JSON.parse(document.getElementById('start')?.textContent ?? '{}');
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
startPhone(start);
const service = `${new URL(start.settings.delivery.backup).origin}/`;
ServerConfig.appConfig = AppConfig.of({ res_server: service, m3_server: service, ts_server: service });

type Player = NativeShortFormVideoController;
const root = createRoot(document.getElementById('root')!);

/** The players stand one below the other; only the first is on the screen. */
const show = (...players: Player[]) =>
  flushSync(() =>
    root.render(
      players.map((player, place) => (
        <div
          key={player.config.path}
          style={{ position: 'absolute', inset: 0, top: `${place * 100}%`, height: '100%' }}
        >
          <PlatformVideoPlayerWidget player={player} />
        </div>
      )),
    ),
  );

const pathOf = (hash: string) => SmartVideoPreloadService.instance.getPath(hash);
const nextPicture = (player: Player) =>
  new Promise<void>((resolve) => player.core.element.requestVideoFrameCallback(() => resolve()));
const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

let current: Player | undefined;
let next: Player | undefined;

function replace(player: Player): void {
  void current?.dispose();
  current = player;
}

const client = {
  /** The code for streams is there before somebody opens a video. */
  warmUp: () => loadHls().then(() => {}),

  pathOf,

  /** Milliseconds from a video's hash to its first picture. */
  async openVideo(hash: string): Promise<number> {
    const began = performance.now();
    const player = new NativeShortFormVideoController({ path: await pathOf(hash), autoplay: true });
    const picture = nextPicture(player);
    show(player);
    await picture;
    const took = performance.now() - began;
    replace(player);
    return took;
  },

  /** What a feed does while the video before is on. */
  async prepareNext(hash: string): Promise<void> {
    next = new NativeShortFormVideoController({ path: await pathOf(hash) });
    const picture = nextPicture(next);
    show(current!, next);
    await picture;
  },

  /** Milliseconds from the end of the swipe until the prepared picture is on the screen; then it moves. */
  async swipe(): Promise<number> {
    const player = next!;
    const began = performance.now();
    const moves = nextPicture(player);
    void player.play();
    show(player);
    await nextFrame();
    const took = performance.now() - began;
    await moves;
    replace(player);
    return took;
  },
};
export type Client = typeof client;
Object.assign(window, { client });
