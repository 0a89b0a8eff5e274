/*
 * Runs in the benchmark page and times the client's own players and downloads, offered to the
 * runner on `window.client`. Settings, host link, phone and server addresses are set up in that
 * order when the page loads. A timed opening creates a player, asks for its next video frame,
 * renders it into the shared root and stops the clock when that frame comes; cleaning up follows
 * after the clock.
 */
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import { ServerConfig } from '@/core/globals/server_config';
import { loadHls } from '@/core/playback/engine/feed';
import type { FilmPlayer } from '@/core/playback/engine/film_player';
import { VideoSurface } from '@/core/playback/engine/video_surface';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { AppConfig } from '@/domain/models/app_config';
import { startPhone } from '@/phone/start_phone';
import { DownloadState } from '@/platform/contract/downloads';
import { host, installHost } from '@/platform/host';
import { PageLink } from '@/platform/link/page_link';
import { installSettings } from '@/platform/settings';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';

const start = JSON.parse(document.getElementById('start')?.textContent ?? '{}');
installSettings(start.settings);
installHost(new PageLink(`ws://${location.host}/_host/link`).host);
startPhone(start);
/**
 * The slash at the end matters, because names such as `none` are joined straight on to it.
 */
const service = `${new URL(start.settings.delivery.backup).origin}/`;
ServerConfig.appConfig = AppConfig.of({ res_server: service, m3_server: service, ts_server: service });

type Player = NativeShortFormVideoController;
const root = createRoot(document.getElementById('root')!);

const show = (player: Player) =>
  flushSync(() => root.render(<VideoSurface key={player.config.path} core={player.core} fit="cover" />));

const pathOf = (hash: string) => SmartVideoPreloadService.instance.getPath(hash);
const nextPicture = (player: FilmPlayer) =>
  new Promise<void>((resolve) => player.core.element.requestVideoFrameCallback(() => resolve()));

let current: Player | undefined;

/**
 * Called after the new picture has come, so taking down the old player does not fall into the
 * measured time. Nobody waits for that `dispose`.
 */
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
    // Finding the path belongs to the measured time.
    const player = new NativeShortFormVideoController({ path: await pathOf(hash), autoplay: true });
    // Asked for before the player is shown, so that the first frame cannot slip by.
    const picture = nextPicture(player);
    show(player);
    await picture;
    const took = performance.now() - began;
    replace(player);
    return took;
  },

  /** Milliseconds until all of the film lies on this phone. */
  async download(hash: string): Promise<number> {
    // Playlists and segments both come from the test service; this is settled before the clock
    // starts.
    await host.downloads.configure({ servers: { playlists: [service], segments: [service] } });
    const began = performance.now();
    const cover_url = `${service}none`;
    await host.downloads.add({
      id: hash,
      title: '',
      duration: 0,
      video_url: `m3u8:${hash}`,
      cover_url,
      islongvideo: true,
    });
    // Watching goes on until this signal ends it. `onChange` aborts once the task with this id is
    // done, which lets the `await` below return.
    const over = new AbortController();
    const onChange = (tasks: { id: string; state_code: number }[]) => {
      if (tasks.find(({ id }) => id === hash)?.state_code === DownloadState.done) over.abort();
    };
    // A rejection from the watch is swallowed, since ending it by the signal is the normal way out
    // here.
    await host.downloads.watch({ signal: over.signal, onChange }).catch(() => {});
    return performance.now() - began;
  },

  /** Milliseconds from the tap on a downloaded film to its first picture. */
  async openDownload(hash: string): Promise<number> {
    const began = performance.now();
    // The stored film is first given an address that the player can open, and that step counts as
    // part of the tap.
    const path = (await host.downloads.serve(`/external/hls_${hash}`))!;
    const player = new LongFormVideoController({ path, autoplay: true });
    const picture = nextPicture(player);
    flushSync(() => root.render(<LongFormVideoView player={player} />));
    await picture;
    const took = performance.now() - began;
    // This player never becomes `current`, so it is disposed of here.
    player.dispose();
    return took;
  },
};
export type Client = typeof client;
Object.assign(window, { client });
