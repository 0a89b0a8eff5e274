/*
 * Holds the four lists on a creator's page: long videos, short videos, threads and dramas. Each
 * loads for the same user id and turns the service's answers into pages. The owner must call
 * `dispose` when it is done, which ends all four.
 */
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { CommunityAPI } from '@/core/services/api/api_community';
import { VideoAPI } from '@/core/services/api/api_video';
import { Thread } from '@/domain/models/community';
import { VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { pagesOfDramas } from '@/shared/dramas/drama_pages';

const failure = '加载失败';

/** A creator's long or short videos. */
class VideosOfUser extends PagedList<VideoModel> {
  /**
   * The cursor after the last page that loaded well, and 0 before any has. The list keeps it here
   * so that `continuation` can hand it on.
   */
  private lastId = 0;

  constructor(userId: number, long: boolean) {
    super({
      key: ({ hash }) => hash,
      load: async (cursor = 0) => {
        const page = answerPage(await VideoAPI.getUserList(userId, long, cursor), 'list', VideoModel.fromJson, failure);
        // A failed page leaves the cursor alone, so the player still goes on from the last good
        // page. A page without a `next` sets it to 0.
        if (!('failure' in page)) this.lastId = page.next ?? 0;
        return page;
      },
    });
  }

  /** With these the short-video player goes on where this list ends. */
  get continuation() {
    return { listType: 'userVideos', last_id: this.lastId };
  }
}

/** All that a creator has published. */
export class UserWorks {
  readonly long: VideosOfUser;
  readonly short: VideosOfUser;
  readonly threads: PagedList<Thread>;
  readonly dramas: ReturnType<typeof pagesOfDramas>;

  /** `onDramas` hears how many dramas there are. */
  constructor(userId: number, onDramas: (total: number) => void) {
    this.long = new VideosOfUser(userId, true);
    this.short = new VideosOfUser(userId, false);
    this.threads = new PagedList<Thread>({
      key: ({ hash }) => hash,
      load: async (cursor = 0) =>
        answerPage(await CommunityAPI.getUserList(userId, cursor), 'list', Thread.fromApiPost, failure),
    });
    // Unlike the other three lists, this one asks by page number and not by cursor.
    this.dramas = pagesOfDramas(
      (page) => AiDramaApiRepository.getUserDramas(userId, page),
      ({ total }) => onDramas(total),
    );
  }

  dispose(): void {
    for (const list of [this.long, this.short, this.threads, this.dramas]) list.dispose();
  }
}
