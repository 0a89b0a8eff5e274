/*
 * Holds the videos by hash and by author, with a separate list of the published ones in the order
 * they are shown. That list is kept up by add and publish, not derived from check, so setting
 * check to 1 elsewhere would leave a video out of it. Lists are handed out as copies, but the
 * videos in them are shared.
 */
import { randomBytes } from 'node:crypto';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account } from '../people/account';
import { Comments } from './comments';
import { isPublished, type Video } from './video';

type NewVideo = Pick<Video, 'title' | 'author' | 'tags' | 'category' | 'price' | 'preview_time' | 'add_time'> &
  Partial<Video>;

export class Videos {
  private readonly byHash = new Map<string, Video>();
  private readonly byAuthor = new Map<Account, Video[]>();
  private shown: Video[] = [];

  constructor(private readonly nextId: () => number) {}

  /** A new one waits for its review, unless a seed says otherwise. */
  add(given: NewVideo): Video {
    const video: Video = {
      id: given.id ?? this.nextId(),
      hash: randomBytes(4).toString('hex'),
      image: '',
      duration: 0,
      check: -1,
      played: 0,
      likes: 0,
      favorites: 0,
      buy_count: 0,
      all_paid: 0,
      comments: new Comments(),
      ...given,
    };
    this.byHash.set(video.hash, video);
    const works = this.byAuthor.get(video.author);
    if (works) works.push(video);
    else this.byAuthor.set(video.author, [video]);
    // Videos that arrive published join at the end, which keeps the order in which they were
    // added.
    if (isPublished(video)) this.shown.push(video);
    return video;
  }

  publish(video: Video): void {
    video.check = 1;
    video.author.heard();
    // Newly approved videos go to the front. Nothing here looks for duplicates, so callers must
    // publish a video only once.
    this.shown.unshift(video);
  }

  /** In the order of the seeds, which keeps like covers apart. */
  published(): Video[] {
    return [...this.shown];
  }

  uploaded(): Video[] {
    return [...this.byHash.values()].filter((each) => each.file !== undefined);
  }

  of(author: Account): Video[] {
    return [...(this.byAuthor.get(author) ?? [])];
  }

  find(hash: string): Video | undefined {
    return this.byHash.get(hash);
  }

  get(hash: string): Video {
    const video = this.byHash.get(hash);
    if (!video) throw new Refusal(Code.videoGone, '该视频不存在或已下架');
    return video;
  }
}
