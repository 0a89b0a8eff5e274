/*
 * Feeds a page that shows the creators a viewer follows above the videos they have published. The
 * first page of videos asks for both at once and waits for both answers, while later pages ask for
 * videos alone. The creators live in this store's state and the videos in a paged list with a
 * state of its own, so a view has to watch both.
 */
import { UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { rowsOf } from '@/core/utils/rows_of';
import { User } from '@/domain/models/user';
import type { VideoModel } from '@/domain/models/video';
import { looseInt } from '@/domain/parse';
import { PagedList } from '@/kit/paged/paged_list';
import { videosOf } from '../widgets/videos_of';

/** Whom the viewer follows, and what they have published. */
export class FollowListController extends Store<{ creators: readonly User[] | undefined }> {
  readonly videos = new PagedList<VideoModel>({
    key: ({ id }) => id,
    // A member's prices are others.
    shows: ['follows', 'membership'],
    load: async (lastId = 0) => {
      const [{ code, data }] = await Promise.all([
        VideoAPI.getFollow(true, lastId),
        // They stand above the films.
        lastId === 0 && this.loadCreators(),
      ]);
      if (code !== 1) return { failure: '加载失败，请稍后重试' };
      // A cursor that can't be read becomes undefined, which leaves the list without a next page.
      return { items: videosOf(data), next: looseInt(data?.last_id) ?? undefined };
    },
  });

  constructor() {
    super({ creators: undefined });
  }

  /** Begins anew, with nothing to show until the list is there. */
  startOver(): void {
    this.set({ creators: undefined });
    void this.videos.restart();
  }

  override dispose(): void {
    this.videos.dispose();
    super.dispose();
  }

  /**
   * Any other code is only logged: the creators stay as they were, and the page of videos is still
   * judged by its own code.
   */
  private async loadCreators(): Promise<void> {
    const { code, data, error } = await UserAPI.getFollow('update', 0);
    if (code === 1) this.set({ creators: rowsOf(data?.follow, User.fromJson, '关注的人') });
    else appLog(`关注列表加载失败：${error}`);
  }
}
