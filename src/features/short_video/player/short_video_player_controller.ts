/*
 * Turns the opening arguments into a feed: at once when they hold a video, after a lookup when
 * they hold only a hash. The state ends with a feed or with a failure text, and only a failed
 * lookup offers another try.
 */
import { reasonOf } from '@/core/errors/reason_of';
import { VideoAPI } from '@/core/services/api/api_video';
import { BasePageController } from '@/core/state/base_page_controller';
import { VideoModel } from '@/domain/models/video';
import { FeedController } from '../feed/feed_controller';
import { continuedList } from '../feed/feed_sources';
import { type PlayerRequest, readArguments } from './player_arguments';

interface PlayerState {
  feed: FeedController | undefined;
  failure: string;
  /** Another try may help. */
  canRetry: boolean;
}

/** The stand-alone player: one video, and after it the list in which it stands. */
export class ShortVideoPlayerController extends BasePageController<PlayerState> {
  readonly pageName = 'short_video_player';
  private readonly request: PlayerRequest;

  constructor(args: unknown) {
    super({ feed: undefined, failure: '', canRetry: false });
    // Has to come before `open`, which takes `rest` and `goOn` from the request.
    this.request = readArguments(args);
    if (this.request.kind === 'video') this.open(this.request.video);
    else if (this.request.kind === 'nothing') this.set({ failure: this.request.text });
  }

  protected override async onInit(): Promise<void> {
    this.trackPageView();
    await this.look();
  }

  /** Looks up the video that only its hash is known of. */
  readonly look = async (): Promise<void> => {
    if (this.request.kind !== 'hash') return;
    this.set({ failure: '' });
    const { code, data, error } = await VideoAPI.getInfo(this.request.hash);
    // The page may have closed during the lookup; a feed made now would miss the `dispose` below.
    if (this.disposed) return;
    // A refused answer and an error thrown while the video is read both end as the same retryable
    // text.
    try {
      if (code !== 1) throw new Error(error || '未知原因');
      this.open(VideoModel.fromJson(data?.video));
    } catch (reason) {
      this.set({ failure: `视频加载失败：${reasonOf(reason)}`, canRetry: true });
    }
  };

  override dispose(): void {
    // The feed is made here, so it ends here.
    this.state.feed?.dispose();
    super.dispose();
  }

  private open(video: VideoModel): void {
    const { rest, goOn } = this.request;
    this.set({ feed: new FeedController(continuedList([video, ...rest], goOn(video))) });
  }
}
