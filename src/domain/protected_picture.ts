/** Protected pictures and covers: their address ends in this. */
export const protectedPicture = '.f1d';

interface PictureKey {
  key: Uint8Array<ArrayBuffer>;
  iv: Uint8Array<ArrayBuffer>;
}

/**
 * A protected picture is named after its own key: the last part of its address, up to the first "_" or ".",
 * repeated until it fills the key (AES-256-CBC) and its IV.
 */
export function pictureKey(address: string): PictureKey {
  const name = new TextEncoder().encode(address.split(/[?#]/)[0]!.replace(/^.*\//, '').split(/[_.]/)[0]);
  if (name.length === 0) throw new Error('This address names no picture');
  const fill = (length: number) => Uint8Array.from({ length }, (_, at) => name[at % name.length]!);
  return { key: fill(32), iv: fill(16) };
}
