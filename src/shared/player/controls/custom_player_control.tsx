/*
 * Joins pointer gestures, keys and buttons into one set of controls for a long-form player. Taps,
 * keys and both play buttons end in the same togglePlay, which also puts up or removes the pause
 * ad. Lock, open speed panel and player error are separate conditions, and the flags computed
 * before the markup combine them to decide which controls are seen and which can be used. Playback
 * speed lives outside this component, in PlayerSpeedSelector.
 */
import { ChevronLeft, Lock, LockOpen } from 'lucide-react';
import { type PointerEvent, useCallback, useEffect, useState } from 'react';
import { useStore, useValue } from '@/core/state/use_store';
import { pickAny } from '@/core/utils/pick';
import type { Ad } from '@/domain/models/ad';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { AdService } from '../../advertising/ad_service';
import type { LongFormVideoController } from '../long_form/long_form_video_controller';
import { ShortFormPauseAd } from '../pause_ad/short_form_pause_ad';
import { BigPlay } from './big_play';
import styles from './custom_player_control.module.css';
import { FaultView } from './fault_view';
import { GestureHint } from './gesture_hint';
import { PlayerRow } from './player_row';
import { PlayerSpeedSelector, speedLabel } from './player_speed_selector';
import { Silence } from './silence';
import { SpeedPanel } from './speed_panel';
import { useFilmKeys } from './use_film_keys';
import { usePlayerGestures } from './use_player_gestures';
import { useShownControls } from './use_shown_controls';

interface CustomPlayerControlProps {
  player: LongFormVideoController;
  /** One of them stands over the picture while the person pauses. */
  pauseAds?: readonly Ad[];
}

/** The controls of the long-form player: all of the picture takes gestures, and the lower edge has a row of buttons. */
export function CustomPlayerControl({ player, pauseAds = [] }: CustomPlayerControlProps) {
  const { core } = player;
  const { isShown, setShown, touch, focus } = useShownControls(core);
  const isBroken = useStore(core, ({ state }) => state === 'error');
  const isFullScreen = useValue(player.isFullScreen);
  const speed = useValue(PlayerSpeedSelector.speed);
  const [isLocked, setLocked] = useState(false);
  const [choosesSpeed, setChoosesSpeed] = useState(false);
  const closeSpeeds = useCallback(() => setChoosesSpeed(false), []);
  const [pauseAd, setPauseAd] = useState<Ad>();

  // Runs on mount, on a change of speed and when another player is passed in, so a new player also
  // takes on the speed already chosen.
  useEffect(() => player.setPlaybackSpeed(speed), [player, speed]);

  // An ad is picked only when the viewer pauses through here; a film that stops in another way
  // brings none. On starting, the ad goes before play is asked for, so it is gone even if the
  // start is rejected.
  const togglePlay = () => {
    touch();
    if (player.isPlaying) {
      void player.pause();
      setPauseAd(pickAny(pauseAds));
    } else {
      setPauseAd(undefined);
      player.play().catch(() => {});
    }
  };

  const { gestures, follow } = usePlayerGestures(player, {
    tap: () => setShown(!isShown),
    doubleTap: () => {
      setShown(true);
      togglePlay();
    },
  });
  useFilmKeys({
    toggle: () => {
      // Keys do not pass through press, so the lock has to be checked here as well.
      if (isLocked || isBroken) return;
      setShown(true);
      togglePlay();
    },
    seekBy: (seconds) => {
      if (isLocked || isBroken) return;
      setShown(true);
      touch();
      // Steps count from the current position: at 50 seconds, a step of -10 asks for 40.
      void core.seekTo(core.state.position + seconds);
    },
  });
  // While locked, a pointer never reaches follow, so no gesture begins. It only brings the
  // controls up, which in full screen lets the viewer find the lock button again.
  const press = (down: PointerEvent<HTMLElement>) => {
    if (!isLocked) return follow(down);
    setShown(true);
    touch();
  };

  // Being there and being shown are kept apart. The bottom row is inert only when its buttons are
  // not there; when it is merely hidden, the keyboard can still reach it.
  const areButtonsThere = !isLocked && !choosesSpeed && !isBroken;
  const areButtonsShown = isShown && areButtonsThere;
  // Whoever cannot watch must at least find the way out.
  const isWayOutShown = areButtonsShown || isBroken;
  // Does not depend on areButtonsThere, which is false while locked: tied to it, the button that
  // unlocks would vanish as soon as the lock was set.
  const isLockShown = isShown && isFullScreen && !isBroken;
  return (
    <div className={styles.control} data-full={isFullScreen} {...focus}>
      <div className={styles.ground} data-testid="player_gestures" onPointerDown={press} />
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
      <div className={styles.bottom} data-shown={areButtonsShown} inert={!areButtonsThere}>
        <PlayerRow player={player} onTogglePlay={togglePlay} onTouch={touch}>
          <button type="button" className={styles.speed} aria-label="倍速" onClick={() => setChoosesSpeed(true)}>
            {speed === 1 ? '倍速' : speedLabel(speed)}
          </button>
        </PlayerRow>
      </div>
      {pauseAd && (
        <ShortFormPauseAd
          ad={pauseAd}
          onClose={() => setPauseAd(undefined)}
          onTap={() => AdService.follow(pauseAd)}
          onDoubleTap={togglePlay}
        />
      )}
      <SpeedPanel isOpen={choosesSpeed} onClose={closeSpeeds} />
    </div>
  );
}
