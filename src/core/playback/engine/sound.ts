import { SessionStore } from '@/core/globals/session_store';
import { StorageService } from '@/core/services/storage_service';
import { ValueNotifier } from '@/core/state/notifier';

export interface Sounding {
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

/** How loud films play, from 0 to 1; the device remembers it. */
export const playerVolume = {
  notifier: new ValueNotifier<number | undefined>(undefined),
  get value(): number {
    return this.notifier.value ?? SessionStore.localData.player_volume;
  },
  set(value: number): void {
    this.notifier.value = Math.min(1, Math.max(0, value));
  },
  /** Called when the finger leaves the screen. */
  save(): void {
    StorageService.changeLocalData({ player_volume: this.value }).catch(() => {});
  },
};
