import { ValueNotifier } from '@/core/state/notifier';

/** The speed at which the controls let films play, for the whole client. */
export const PlayerSpeedSelector = {
  speeds: [0.5, 0.75, 1, 1.25, 1.5, 2] as readonly number[],
  speed: new ValueNotifier(1),
  /** Before each film. */
  reset(): void {
    this.speed.value = 1;
  },
};

export const speedLabel = (speed: number): string => `${Number.isInteger(speed) ? speed.toFixed(1) : speed}×`;
