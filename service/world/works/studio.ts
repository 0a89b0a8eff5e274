import { coverFor } from '../../content';
import type { Delivery } from '../../delivery';
import type { Account } from '../people/account';
import { type Messages, MessageType } from '../people/messages';
import type { Posts } from './posts';
import { isPublished, type Video } from './video';
import type { Videos } from './videos';

const REVIEW_TIME = 20_000;

/** Turns an uploaded file into something that can be played, after a short review. */
export class Studio {
  constructor(
    private readonly delivery: Delivery,
    private readonly videos: Videos,
    private readonly posts: Posts,
    private readonly messages: Messages,
  ) {}

  /** Runs beside the answer; the video's state tells how it went. */
  prepare(video: Video, file: string): void {
    video.file = file;
    video.image = coverFor(file);
    setTimeout(() => void this.transcode(video), REVIEW_TIME).unref();
  }

  /** Ends the review of everything that somebody uploaded. */
  async approve(author: Account): Promise<void> {
    await Promise.all(this.videos.of(author).map((video) => this.transcode(video)));
  }

  /** A film in a post plays as soon as the post can be seen. */
  show(hash: string, file: string): void {
    this.posts.films.set(hash, file);
    this.delivery.films.add(hash, file).catch(console.error);
  }

  /** After a restart: films that were uploaded play again, those on their way go on. */
  resume(): void {
    for (const video of this.videos.uploaded()) {
      if (!isPublished(video)) this.prepare(video, video.file!);
      else this.delivery.films.add(video.hash, video.file!).catch(console.error);
    }
    for (const [hash, file] of this.posts.films) this.show(hash, file);
  }

  private async transcode(video: Video): Promise<void> {
    if (!video.file || isPublished(video)) return;
    try {
      video.check = -4;
      const { duration } = await this.delivery.films.add(video.hash, video.file);
      video.duration = Math.max(1, Math.round(duration));
      if (isPublished(video)) return;
      this.videos.publish(video);
      this.messages.send(video.author, MessageType.system, {
        text: `你发布的视频《${video.title}》已通过审核。`,
        video,
      });
    } catch {
      video.check = -5;
    }
  }
}
