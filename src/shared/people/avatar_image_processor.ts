import { fileAddress } from '@/platform/contract/files';
import { host } from '@/platform/host';

/** Says to the person why a picture can't be used. */
export class AvatarImageException extends Error {}

export interface PictureArea {
  x: number;
  y: number;
  width: number;
  height: number;
}

const largestFile = 10 << 20;
const fewestPixels = 256;
const mostPixels = 25_000_000;
const side = 512;
const qualities = [85, 80, 75, 70, 65, 60, 55, 50, 45, 40, 35, 30, 25];
const goodSize = 307_200;
const largestResult = 512_000;

export function checkSize(bytes: number): void {
  if (bytes < 1) throw new AvatarImageException('图片文件无效，请重新选择');
  if (bytes > largestFile) throw new AvatarImageException('原图不能超过10MB');
}

export function checkPixels({ width, height }: { width: number; height: number }): void {
  if (width < fewestPixels || height < fewestPixels) throw new AvatarImageException('图片宽高均不能低于256像素');
  if (width * height > mostPixels) throw new AvatarImageException('图片总像素不能超过2500万');
}

/** The first encoding that is small enough, or the smallest of all. */
export async function smallEnough(encode: (quality: number) => Promise<Uint8Array>): Promise<Uint8Array> {
  let smallest: Uint8Array | undefined;
  for (const quality of qualities) {
    const jpeg = await encode(quality);
    if (!smallest || jpeg.length < smallest.length) smallest = jpeg;
    if (jpeg.length <= goodSize) return jpeg;
  }
  if (smallest!.length > largestResult) throw new AvatarImageException('头像压缩后仍超过500KB，请更换图片');
  return smallest!;
}

const unreadable = () => new AvatarImageException('无法读取图片，请选择有效的图片文件');

/** Out of the header: the pixels may be too many to look at. */
async function sizeOf(path: string): Promise<{ width: number; height: number }> {
  const picture = new Image();
  picture.src = fileAddress(path);
  await new Promise((resolve, reject) => {
    picture.onload = resolve;
    picture.onerror = () => reject(unreadable());
  });
  return { width: picture.naturalWidth, height: picture.naturalHeight };
}

/** Fails for a damaged one, of which an `<img>` would show as much as there is. */
const openPicture = (path: string): Promise<ImageBitmap> =>
  fetch(fileAddress(path))
    .then((file) => file.blob())
    .then((file) => createImageBitmap(file))
    .catch(() => {
      throw unreadable();
    });

export const AvatarImageProcessor = {
  async validateOriginal(path: string): Promise<void> {
    const file = await host.files.stat(path);
    if (!file) throw new AvatarImageException('图片文件不存在，请重新选择');
    checkSize(file.size);
    checkPixels(await sizeOf(path));
    await AvatarImageProcessor.validatePixels(path);
  },

  async validatePixels(path: string): Promise<void> {
    (await openPicture(path)).close();
  },

  /** The square that the person chose, as the avatar that is sent. */
  async prepareCropped(path: string, { x, y, width, height }: PictureArea): Promise<Uint8Array> {
    const picture = await openPicture(path);
    const canvas = new OffscreenCanvas(side, side);
    const pen = canvas.getContext('2d')!;
    // JPEG knows no transparency.
    pen.fillStyle = '#fff';
    pen.fillRect(0, 0, side, side);
    pen.imageSmoothingQuality = 'high';
    pen.drawImage(picture, x, y, width, height, 0, 0, side, side);
    picture.close();
    return smallEnough(async (quality) => {
      const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 });
      return new Uint8Array(await blob.arrayBuffer());
    });
  },
};
