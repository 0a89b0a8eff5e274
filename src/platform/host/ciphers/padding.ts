export const blockSize = 16;

/** How many bytes at the end only fill the last block; no such end means another key or damaged bytes. */
export function paddingOf(plain: Uint8Array): number {
  const padding = plain.at(-1) ?? 0;
  const fits = padding >= 1 && padding <= blockSize && plain.subarray(-padding).every((byte) => byte === padding);
  if (!fits) throw new Error('The bytes do not fit this key');
  return padding;
}
