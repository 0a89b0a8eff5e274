import { readFile, stat } from 'node:fs/promises';
import { imageOf } from '../../content';
import type { Delivery } from '../../delivery';
import type { Video } from './video';
import type { Videos } from './videos';

const REVIEW_TIME = 20_000;
const SIZE_LIMIT = 200 << 20;

/** Turns an uploaded file into something that can be played, after a short review. */
export class Studio {
  constructor(
    private readonly delivery: Delivery,
    private readonly videos: Videos,
  ) {}

  /** Runs beside the answer; the video's state tells how it went. */
  prepare(video: Video, file: string): void {
    setTimeout(() => void this.transcode(video, file), REVIEW_TIME).unref();
  }

  private async transcode(video: Video, file: string): Promise<void> {
    try {
      const { size } = await stat(file);
      if (size > SIZE_LIMIT) throw new Error(`${size} bytes`);
      video.check = -4;
      const { duration } = await this.delivery.films.add(video.hash, await readFile(file));
      video.duration = Math.max(1, Math.round(duration));
      video.image = imageOf('covers/cloud-sail');
      this.videos.publish(video);
    } catch {
      video.check = -5;
    }
  }
}
