import { readFile, stat } from 'node:fs/promises';
import { imageOf } from '../../content';
import type { Delivery } from '../../delivery';
import { isPublished, type Video } from './video';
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
    video.file = file;
    setTimeout(() => void this.transcode(video, file), REVIEW_TIME).unref();
  }

  /** After a restart: films that were uploaded play again, those on their way go on. */
  resume(): void {
    for (const video of this.videos.uploaded()) {
      if (!isPublished(video)) this.prepare(video, video.file!);
      else void readFile(video.file!).then((bytes) => this.delivery.films.add(video.hash, bytes), console.error);
    }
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
