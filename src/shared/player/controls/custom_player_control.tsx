import { ChevronLeft, Lock, LockOpen } from 'lucide-react';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { playerVolume } from '@/core/playback/engine/sound';
import { Screen } from '@/core/services/device/screen';
import { useStore, useValue } from '@/core/state/use_store';
import type { Ad } from '@/domain/models/ad';
import { followFinger } from '../../fingers/follow_finger';
import { localPoint } from '../../fingers/local_point';
import { IconButton } from '../../widgets/button';
import { Icon } from '../../widgets/icon';
import type { LongFormVideoController } from '../long_form/long_form_video_controller';
import { openPauseAd, ShortFormPauseAd } from '../pause_ad/short_form_pause_ad';
import { BigPlay } from './big_play';
import styles from './custom_player_control.module.css';
import { FaultView } from './fault_view';
import { GestureHint } from './gesture_hint';
import { PlayerGestures } from './player_gestures';
import { PlayerRow } from './player_row';
import { PlayerSpeedSelector, speedLabel } from './player_speed_selector';
import { Silence } from './silence';
import { SpeedPanel } from './speed_panel';
import { useShownControls } from './use_shown_controls';

interface CustomPlayerControlProps {
  player: LongFormVideoController;
  /** One of them stands over the picture while the person pauses. */
  pauseAds?: readonly Ad[];
}

/** The controls of the long-form player: all of the picture takes gestures, and the lower edge has a row of buttons. */
export function CustomPlayerControl({ player, pauseAds = [] }: CustomPlayerControlProps) {
  const { core } = player;
  const { isShown, setShown, touch } = useShownControls(core);
  const isBroken = useStore(core, ({ state }) => state === 'error');
  const isFullScreen = useValue(player.isFullScreen);
  const speed = useValue(PlayerSpeedSelector.speed);
  const [isLocked, setLocked] = useState(false);
  const [choosesSpeed, setChoosesSpeed] = useState(false);
  const [pauseAd, setPauseAd] = useState<Ad>();
  const ground = useRef<HTMLDivElement>(null);

  useEffect(() => player.setPlaybackSpeed(speed), [player, speed]);

  const togglePlay = () => {
    touch();
    if (player.isPlaying) {
      void player.pause();
      setPauseAd(pauseAds[Math.floor(Math.random() * pauseAds.length)]);
    } else {
      setPauseAd(undefined);
      player.play().catch(() => {});
    }
  };

  // The gestures live as long as the view and always meet the latest of these.
  const latest = useRef({ tap: () => {}, doubleTap: () => {} });
  latest.current = {
    tap: () => setShown(!isShown),
    doubleTap: () => {
      setShown(true);
      togglePlay();
    },
  };
  const [gestures] = useState(
    () =>
      new PlayerGestures({
        get position() {
          return player.position;
        },
        get duration() {
          return Math.min(player.duration, player.core.limit() ?? player.duration);
        },
        get isPlaying() {
          return player.isPlaying;
        },
        get brightness() {
          return Screen.brightness;
        },
        set brightness(value) {
          player.setBrightness(value);
        },
        get volume() {
          return playerVolume.value;
        },
        set volume(value) {
          playerVolume.set(value);
        },
        seekTo: (position) => void player.seekTo(position),
        hurry: (fast) => player.setPlaybackSpeed(fast ?? PlayerSpeedSelector.speed.value),
        tap: () => latest.current.tap(),
        doubleTap: () => latest.current.doubleTap(),
      }),
  );

  const press = (down: PointerEvent) => {
    if (isLocked) {
      setShown(true);
      touch();
      return;
    }
    const view = ground.current!;
    const leave = () => {
      if (gestures.state.change.kind === 'volume') playerVolume.save();
      gestures.up();
    };
    const isFollowed = followFinger(down, {
      move: ({ event }) =>
        gestures.move(localPoint(view, event), { width: view.offsetWidth, height: view.offsetHeight }),
      end: leave,
      tap: leave,
      lost: () => gestures.cancel(),
    });
    if (isFollowed) gestures.down(localPoint(view, down));
  };

  const areButtonsShown = isShown && !isLocked && !choosesSpeed && !isBroken;
  // Whoever cannot watch must at least find the way out.
  const isWayOutShown = areButtonsShown || isBroken;
  const isLockShown = isShown && isFullScreen && !isBroken;
  return (
    <div className={styles.control} data-full={isFullScreen}>
      <div ref={ground} className={styles.ground} data-testid="player_gestures" onPointerDown={press} />
      <GestureHint gestures={gestures} player={player} />
      {!isLocked && !pauseAd && <BigPlay core={core} onPlay={togglePlay} />}
      <FaultView core={core} />
      <Silence core={core} />
      {isFullScreen && (
        <div className={styles.top} data-shown={isWayOutShown} inert={!isWayOutShown}>
          <IconButton label="退出全屏" onClick={() => player.exitFullScreen()}>
            <Icon of={ChevronLeft} size={26} />
          </IconButton>
        </div>
      )}
      <div className={styles.lock} data-shown={isLockShown} inert={!isLockShown}>
        <IconButton label={isLocked ? '解锁' : '锁定'} onClick={() => setLocked(!isLocked)}>
          <Icon of={isLocked ? Lock : LockOpen} size={20} />
        </IconButton>
      </div>
      <div className={styles.bottom} data-shown={areButtonsShown} inert={!areButtonsShown}>
        <PlayerRow player={player} onTogglePlay={togglePlay} onTouch={touch}>
          <button type="button" className={styles.speed} aria-label="倍速" onClick={() => setChoosesSpeed(true)}>
            {speed === 1 ? '倍速' : speedLabel(speed)}
          </button>
        </PlayerRow>
      </div>
      {pauseAd && (
        <ShortFormPauseAd ad={pauseAd} onClose={() => setPauseAd(undefined)} onTap={() => openPauseAd(pauseAd)} />
      )}
      {choosesSpeed && <SpeedPanel onClose={() => setChoosesSpeed(false)} />}
    </div>
  );
}
