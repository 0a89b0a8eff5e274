/*
 * Puts long-form players on a page and hands their controls to `window.films`, so that a scenario
 * can drive them from outside React. The list lives in the module variable `players`; `open` and
 * `forget` replace it and pass the new array to `show`, which is the state setter of the rendered
 * page. `sell` takes another path: it enters a device account, fetches a video and opens a page of
 * its own.
 */
import { useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { playerVolume } from '@/core/playback/engine/sound';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { navigator } from '@/core/router/navigator';
import { VideoAPI } from '@/core/services/api/api_video';
import { UserSessionService } from '@/core/services/user_session_service';
import { Ad } from '@/domain/models/ad';
import { VideoModel } from '@/domain/models/video';
import { Scaffold } from '@/kit/widgets/scaffold';
import { host } from '@/platform/host';
import { phone } from '@/platform/phone';
import { settings } from '@/platform/settings';
import { AccountService } from '@/shared/account/account_service';
import { CantPlay } from '@/shared/player/cant_play/cant_play';
import {
  type LongFormVideoConfig,
  LongFormVideoController,
} from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import { banners } from '../samples';
import styles from './kit.module.css';

const pauseAds = [
  Ad.of({ id: 7, name: '云帆会员', image_url: `${banners[0]}_1.f1d`, display_position: 'player_pause' }),
];

/**
 * Assigned while `Films` renders, just before `window.films`, so whoever finds the object there
 * also finds a setter.
 */
let show: (players: LongFormVideoController[]) => void;
let players: LongFormVideoController[] = [];

/** Held by the scenarios as `window.films`. */
const films = {
  /** A hash, a path or an address; the film stands below those that are there already. */
  async open(source: string, config: Partial<LongFormVideoConfig> = {}): Promise<void> {
    // Exactly 32 lowercase hex digits count as a hash and are resolved through the preload
    // service; anything else, uppercase hex included, is used as the path unchanged.
    const path = /^[0-9a-f]{32}$/.test(source) ? await SmartVideoPreloadService.instance.getPath(source) : source;
    // Builds a new array, since React skips a state update that gets the same reference. `config`
    // is spread last, so a scenario can override the defaults before it.
    players = [
      ...players,
      new LongFormVideoController({ path, autoplay: true, controls: 'gestures', pauseAds, ...config }),
    ];
    show(players);
  },
  /** What each film does now. */
  states: () =>
    players.map(({ core, isPlaying }) => {
      const { state, position, duration } = core.state;
      return { state, isPlaying, position, duration, speed: core.element.playbackRate, volume: playerVolume.value };
    }),
  // Moves the first film, whatever else is open. At least one film must be there, as the `!`
  // checks nothing at run time.
  seek: (position: number) => players[0]!.seekTo(position),
  /** The page forgets its films without disposing of them. */
  forget(): void {
    // Both copies have to go: the module's list, or the next `open` would bring the old films
    // back, and the page's state, or they would stay drawn.
    players = [];
    show([]);
  },
  // Looks at the video elements of the whole document, not just at `players`. Volume isn't
  // considered, so an unmuted film playing at volume zero still counts as heard.
  isHeard: () => [...document.querySelectorAll('video')].some((video) => !video.paused && !video.muted),
  cover: () => void navigator.open(navigator.routes.page('contents', undefined)),
  back: () => navigator.back(),
  write: (path: string, text: string) => host.files.write(path, text),
  prepare(hash: string) {
    VideoSegmentPreloader.instance.setEnabled(true);
    VideoSegmentPreloader.instance.setScopeVisible('films', true);
    return VideoSegmentPreloader.instance.preloadSegment(hash);
  },
  refreshUser: () => UserSessionService.refreshUserInfo(),
  orientation: () => phone.orientation.value,
  /**
   * Opens what stands over a video that this device's account may not play, and answers the account's guid. Of the
   * free ones three have been watched today.
   */
  async sell(hash: string): Promise<string> {
    ServerConfig.baseUrl = settings().discovery.direct;
    await AccountService.enterDeviceAccount();
    for (const id of [-1, -2, -3]) UserSessionService.canPlay(VideoModel.of({ id }));
    const { data } = await VideoAPI.getInfo(hash);
    const video = VideoModel.fromJson(data?.video);
    const Sale = () => {
      // Code 1 draws the text that the video can be played, any other code draws the refusal. A
      // preview sets 1 directly, while unlocking asks the service again, so the refusal stays if
      // the answer is still not 1.
      const [code, setCode] = useState(UserSessionService.canPlay(video));
      const ask = () => setCode(UserSessionService.canPlay(video));
      return (
        <Scaffold title="付费">
          <div className={styles.film}>
            {code === 1 ? (
              '可以播放'
            ) : (
              <CantPlay video={video} code={code} onPreview={() => setCode(1)} onUnlock={ask} />
            )}
          </div>
        </Scaffold>
      );
    };
    // Not awaited, so `sell` answers the guid without waiting for what `open` returns.
    void navigator.open({ kind: 'page', name: 'sale', view: () => <Sale /> });
    return SessionStore.localData.user_guid;
  },
};

declare global {
  interface Window {
    /**
     * Typed as present, though it exists only once `Films` has rendered; a scenario has to open
     * this page first.
     */
    films: typeof films;
  }
}

export function Films() {
  const [shown, setShown] = useState<LongFormVideoController[]>([]);
  // React keeps a setter's identity for the life of a component, so repeating this on later
  // renders changes nothing, and a remounted page takes over with its own setter. Such a page
  // starts empty, but the next `open` shows the earlier `players` again along with the new one.
  show = setShown;
  window.films = films;
  const service = `${settings().discovery.direct}/`;
  // Set during the render, so it is in place before a script can reach `open`. The spread keeps
  // the rest of the configuration.
  ServerConfig.appConfig = { ...ServerConfig.appConfig, m3_server: service, ts_server: service };
  return (
    <Scaffold title="影片">
      {shown.map((player, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: films only join at the end
        <div key={place} className={styles.film}>
          <LongFormVideoView player={player} />
        </div>
      ))}
    </Scaffold>
  );
}
