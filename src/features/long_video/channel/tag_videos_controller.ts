/*
 * Loads a channel's videos under one tag from a request that takes neither page nor cursor. Each
 * load therefore asks the same thing, and `Batches` tells how much of the answer is new and
 * supplies the next cursor. While nothing has come, a timer refreshes the list; every load and
 * `dispose` cancel it.
 */
import { OtherAPI } from '@/core/services/api/api_other';
import { appLog } from '@/core/utils/log_service';
import type { VideoModel } from '@/domain/models/video';
import { whyNot } from '@/kit/paged/answer_page';
import { type PageAnswer, PagedList } from '@/kit/paged/paged_list';
import { Batches } from '../lists/batches';
import { videosOf } from '../widgets/videos_of';
import { takenDown } from './module_videos_controller';

/** A shorter batch is the last one. */
const fullBatch = 20;
const nextAttempt = 60_000;

/** The videos of a channel that carry a tag. A list that is still empty asks again by itself. */
export class TagVideosController {
  readonly videos: PagedList<VideoModel>;
  private readonly batches = new Batches();
  private attempt: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly channelId: number,
    private readonly tag: string,
    private readonly onContentRemoved: () => void,
  ) {
    // The cursor's value is never sent; it only tells a first load from a later one.
    this.videos = new PagedList({ key: ({ id }) => id, load: (cursor) => this.load(cursor === undefined) });
  }

  dispose(): void {
    clearTimeout(this.attempt);
    this.videos.dispose();
  }

  private async load(isFirst: boolean): Promise<PageAnswer<VideoModel, number>> {
    clearTimeout(this.attempt);
    const { code, data, error } = await OtherAPI.getChannelTagVideos(this.channelId, this.tag);
    const what = `[频道标签] channel=${this.channelId} tag=${this.tag}`;
    if (code !== 1) {
      appLog(`${what} 加载失败 code=${code}：${error}`);
      // When loading more, the same code is an ordinary failure. The list may also have been
      // disposed during the request, and then nobody is led away.
      if (code === takenDown && isFirst && !this.videos.disposed) this.onContentRemoved();
      return { failure: whyNot('视频加载失败', error) };
    }
    if (isFirst) this.batches.begin();
    const items = videosOf(data);
    // `take` does more than fill the log text: `isEmpty` and `next` below learn of this batch only
    // through it, so it must run before them, and after `begin`.
    appLog(`${what} 返回 ${items.length} 部，新增 ${this.batches.take(items)} 部`);
    // A timer set after `dispose` would no longer be cleared by it, hence the check.
    if (this.batches.isEmpty && !this.videos.disposed)
      this.attempt = setTimeout(() => void this.videos.refresh(), nextAttempt);
    const isLast = !Array.isArray(data?.list) || data.list.length < fullBatch;
    return { items, next: isLast ? undefined : this.batches.next };
  }
}
