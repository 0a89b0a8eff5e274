export { creators } from './creators';
export { avatarOf, imageOf, pictureName, pictureOf } from './pictures';
export { playables } from './playables';
export type * from './types';
export { categories } from './videos/categories';
export { longVideos } from './videos/long';
export { shortVideos } from './videos/short';
export { viewers } from './viewers';
