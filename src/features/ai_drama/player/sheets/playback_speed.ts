/*
 * Holds one playback speed in a shared notifier and lets the viewer change it from a sheet of
 * choices.
 */
import { ValueNotifier } from '@/core/state/notifier';
import { choose } from '@/kit/dialogs/sheet';

const speeds = [2, 1, 0.75, 0.5];

/** "2.0x", "0.75x" */
const label = (speed: number) => `${Number.isInteger(speed) ? speed.toFixed(1) : speed}x`;

export const AiDramaPlaybackPrefs = {
  /** How fast dramas play, until the client ends. */
  speed: new ValueNotifier(1),
};

export async function chooseDramaSpeed(): Promise<void> {
  const choices = speeds.map((value) => ({ value, label: label(value) }));
  const { speed } = AiDramaPlaybackPrefs;
  // A sheet that answers null or undefined leaves the speed as it was.
  speed.value = (await choose('播放倍率', choices, speed.value)) ?? speed.value;
}
