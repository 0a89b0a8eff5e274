/*
 * Joins a finger on the picture to `PlayerGestures`. Pointer events become points within the view
 * and go to the gestures, which act through a target that passes everything on to the player, the
 * screen and the shared volume.
 */
import { type PointerEvent, useRef } from 'react';
import { playerVolume } from '@/core/playback/engine/sound';
import { Screen } from '@/core/services/device/screen';
import { useOwned } from '@/core/state/use_owned';
import { localPoint } from '@/core/utils/local_point';
import { followFinger } from '@/kit/fingers/follow_finger';
import type { LongFormVideoController } from '../long_form/long_form_video_controller';
import { type GestureTarget, PlayerGestures } from './player_gestures';
import { PlayerSpeedSelector } from './player_speed_selector';

type Taps = Pick<GestureTarget, 'tap' | 'doubleTap'>;

/** What a finger over the picture does with this player; `follow` is called where it comes down. */
export function usePlayerGestures(player: LongFormVideoController, taps: Taps) {
  // The gestures live as long as the view and always meet the latest of these.
  const latest = useRef(taps);
  latest.current = taps;
  const gestures = useOwned(() => new PlayerGestures(targetOf(player, () => latest.current)));

  const follow = (down: PointerEvent<HTMLElement>) => {
    // Taken now because an event has its `currentTarget` only while it is being delivered, and the
    // moves come later.
    const view = down.currentTarget;
    const leave = () => {
      // Has to come before `up`, which sets the change back to none. The volume is set with each
      // move but saved once, at the end.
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
    // Only a followed finger may start: an ignored one would leave the hold timer running with
    // nobody to end it.
    if (isFollowed) gestures.down(localPoint(view, down));
  };
  return { gestures, follow };
}

/**
 * Getters, so that the gestures read the state of the moment and not that of the time they were
 * made.
 */
const targetOf = (player: LongFormVideoController, taps: () => Taps): GestureTarget => ({
  get position() {
    return player.position;
  },
  get duration() {
    // With 600 seconds and a limit of 120 a finger gets to 120 at most; without a limit the whole
    // length counts.
    return Math.min(player.duration, player.core.limit() ?? player.duration);
  },
  get isPlaying() {
    // Without a picture, holding does not play faster.
    return player.isPlaying && player.core.state.hasPicture;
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
  // The chosen speed is read when the finger leaves, so nothing has to be remembered from before
  // the hold.
  hurry: (fast) => player.setPlaybackSpeed(fast ?? PlayerSpeedSelector.speed.value),
  tap: () => taps().tap(),
  doubleTap: () => taps().doubleTap(),
});
