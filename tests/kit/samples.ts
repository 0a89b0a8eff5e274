import { sha1 } from '@noble/hashes/legacy.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';

const files = Object.keys(import.meta.glob('../../service/media/*/*.webp')).map((path) =>
  path.replace(/^.*media\/(.*)\.webp$/, '$1'),
);

/** The resource path under which the local service hands out one of its pictures, without size and ending. */
const imageOf = (file: string) => `data/${file.split('/')[0]}/${bytesToHex(sha1(utf8ToBytes(file))).slice(0, 8)}`;

const of = (folder: string) => files.filter((file) => file.startsWith(`${folder}/`)).map(imageOf);

export const covers = of('covers');
export const photos = of('photos');
export const posters = of('posters');
export const tall = of('tall');
export const banners = of('banners');
export const faces = of('avatars');
