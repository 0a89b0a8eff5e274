import type { PickedFile } from '@/platform/contract/phone';

/** Megabytes. */
const [largestPicture, largestVideo] = [10, 50];
/** Seconds. */
export const longestVideo = 30;
export const mostPictures = 4;

const endsWith = (name: string, ...endings: string[]) => endings.some((ending) => name.toLowerCase().endsWith(ending));

const otherPicture = '图片仅支持JPG、PNG、WEBP格式';

/** The only ones that are not made into a JPEG first. */
export const movingFault = ({ type }: Pick<PickedFile, 'type'>): string | undefined =>
  type === 'image/gif' ? otherPicture : undefined;

/** Why customer service does not take this picture. */
export function pictureFault({ name, size }: Pick<PickedFile, 'name' | 'size'>): string | undefined {
  if (!endsWith(name, '.jpg', '.jpeg', '.png', '.webp')) return otherPicture;
  return size > largestPicture << 20 ? `单张图片不能超过${largestPicture}MB` : undefined;
}

export function videoFault({ name, size }: Pick<PickedFile, 'name' | 'size'>): string | undefined {
  if (!endsWith(name, '.mp4', '.mov')) return '视频仅支持MP4、MOV格式';
  return size > largestVideo << 20 ? `视频不能超过${largestVideo}MB` : undefined;
}
