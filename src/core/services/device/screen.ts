import { phone } from '@/platform/phone';

/** The brightness that the players' gesture changes, from 0 to 1. */
export const Screen = {
  get brightness(): number {
    return phone.brightness.value;
  },
  setBrightness(value: number): void {
    if (Number.isFinite(value)) phone.brightness.value = Math.min(1, Math.max(0, value));
  },
};

/** Upright and with its bars, as the phone is everywhere but in films and games. */
export function restoreScreen(): void {
  phone.allowOrientations(['portrait']);
  phone.systemBars.value = { ...phone.systemBars.value, visible: true };
}

const holders = new Set<object>();

/** Keeps the screen on while anybody needs it. */
export const WakelockOwner = {
  acquire(holder: object): void {
    if (holders.size === 0) phone.keepScreenOn(true);
    holders.add(holder);
  },
  release(holder: object): void {
    if (holders.delete(holder) && holders.size === 0) phone.keepScreenOn(false);
  },
  set(holder: object, on: boolean): void {
    if (on) this.acquire(holder);
    else this.release(holder);
  },
};
