import { stringHash } from '../utils/string_hash';

/** How many pictures come with the client, for whoever has none of their own. */
export const builtInAvatars = 12;

/** Whether one of them has this number. */
export const isBuiltInAvatar = (index: number): boolean =>
  Number.isInteger(index) && index >= 0 && index < builtInAvatars;

export const systemAvatarAsset = (index: number): string => `images/avatar/${isBuiltInAvatar(index) ? index : 0}.jpg`;

/** Always the same for the same id. */
export function fallbackSystemAvatarIndex(id: number | string): number {
  const [, digits] = /^\s*[+-]?(0x[0-9a-f]+|\d+)\s*$/i.exec(String(id)) ?? [];
  return digits === undefined
    ? stringHash(String(id)) % builtInAvatars
    : Number(BigInt(digits) % BigInt(builtInAvatars));
}
