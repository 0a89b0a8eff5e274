import type { PictureWish } from '../contract/phone';

/** Draws the picture within the wished size, never larger than it is, upright and without its metadata. */
export async function fitPicture(file: File, wish: PictureWish): Promise<File> {
  const picture = await createImageBitmap(file);
  try {
    const scale = Math.min(
      1,
      (wish.maxWidth ?? Infinity) / picture.width,
      (wish.maxHeight ?? Infinity) / picture.height,
    );
    const canvas = new OffscreenCanvas(
      Math.max(1, Math.round(picture.width * scale)),
      Math.max(1, Math.round(picture.height * scale)),
    );
    const pen = canvas.getContext('2d')!;
    // JPEG knows no transparency.
    pen.fillStyle = '#fff';
    pen.fillRect(0, 0, canvas.width, canvas.height);
    pen.imageSmoothingQuality = 'high';
    pen.drawImage(picture, 0, 0, canvas.width, canvas.height);
    const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: (wish.quality ?? 92) / 100 });
    return new File([blob], `${file.name.replace(/\.[^.]*$/, '')}.jpg`, { type: 'image/jpeg' });
  } finally {
    picture.close();
  }
}
