import { createHash } from 'node:crypto';

/**
 * Pictures are named here by their file in service/media without the ending, such as "covers/ramen".
 * On the wire they have eight characters, because downloads derive the key of a cover from a name of that length.
 */
export function pictureName(file: string): string {
  return createHash('sha1').update(file).digest('hex').slice(0, 8);
}

/** A resource path to which the client adds a size, such as "_1.f1d". */
export const imageOf = (file: string): string => `data/${file.split('/')[0]}/${pictureName(file)}`;

/** A whole resource path. */
export const pictureOf = (file: string): string => `${imageOf(file)}.f1d`;

/** The resource path of a person's picture, without its ending. */
export const avatarOf = (userId: number): string =>
  `data/avatar/${createHash('md5').update(String(userId)).digest('hex')}`;

const landscapes = 'cloud-sail dunes forest-road lotus snow-dawn terraces tulip-rows aurora beach milky-way'.split(' ');

/** This service takes no stills from films: each upload gets a landscape of its own. */
export const coverFor = (file: string): string =>
  imageOf(
    `covers/${landscapes[Number.parseInt(createHash('md5').update(file).digest('hex').slice(0, 8), 16) % landscapes.length]}`,
  );
