import { SessionStore } from '@/core/globals/session_store';
import { StorageService } from '@/core/services/storage_service';
import { ValueNotifier } from '@/core/state/notifier';

interface Sounding {
  pause(): unknown;
}

let sounding: Sounding | undefined;

/** Whoever begins to play ends what played before: one film sounds at a time. */
export function takeSound(player: Sounding): void {
  const former = sounding;
  sounding = player;
  if (former && former !== player) former.pause();
}

export function leaveSound(player: Sounding): void {
  if (sounding === player) sounding = undefined;
}

const lastHeard = (): number => SessionStore.localData.player_volume || 1;

/** How loud films play, from 0 to 1; the device remembers it. */
export const playerVolume = {
  notifier: new ValueNotifier<number | undefined>(undefined),
  get value(): number {
    return this.notifier.value ?? lastHeard();
  },
  set(value: number): void {
    this.notifier.value = Math.min(1, Math.max(0, value));
  },
  /** Called when the finger leaves the screen. Silence lasts no longer than the client runs. */
  save(): void {
    if (this.value > 0) StorageService.changeLocalData({ player_volume: this.value }).catch(() => {});
  },
  /** As loud as it was before somebody turned it down to nothing. */
  turnOn(): void {
    this.set(lastHeard());
  },
};
