import { createHash } from 'node:crypto';

/** A steady number from 0 up to 1 for a text. */
export function fraction(text: string): number {
  return createHash('sha256').update(text).digest().readUInt32BE(0) / 0x1_0000_0000;
}

/** 32 hexadecimal digits for a text. */
export function fingerprint(text: string): string {
  return createHash('sha256').update(text).digest('hex').slice(0, 32);
}

/** A whole number between two bounds where small ones are common and large ones rare, as counters are. */
export function counter(text: string, from: number, to: number): number {
  return Math.round(from * (to / from) ** fraction(text));
}

export function pick<T>(text: string, list: readonly T[]): T {
  return list[Math.floor(fraction(text) * list.length)]!;
}
