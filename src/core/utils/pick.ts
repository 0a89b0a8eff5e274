/** One of a list by chance; undefined when it is empty. */
export const pickAny = <T>(items: readonly T[]): T | undefined => items[Math.floor(Math.random() * items.length)];

/** The same one for the same seed, and any for 0. */
export const pickBySeed = <T>(items: readonly T[], seed: number): T | undefined =>
  seed === 0 ? pickAny(items) : items[Math.floor(scatter(seed) * items.length)];

/** A number from 0 up to 1; those of neighbouring seeds lie far apart. */
function scatter(seed: number): number {
  let bits = (seed + 0x6d2b79f5) | 0;
  bits = Math.imul(bits ^ (bits >>> 15), bits | 1);
  bits ^= bits + Math.imul(bits ^ (bits >>> 7), bits | 61);
  return ((bits ^ (bits >>> 14)) >>> 0) / 2 ** 32;
}
