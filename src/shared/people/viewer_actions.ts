import { CommunityAPI } from '@/core/services/api/api_community';
import { SocialAPI } from '@/core/services/api/api_social';
import { UserSessionService } from '@/core/services/user_session_service';
import { type Mark, marks, showsNow, takesBack, viewerMarks } from '@/core/state/viewer_marks';
import type { ApiAnswer } from '@/domain/api_answer';
import { ToastService } from '@/kit/toast/toast_service';

interface Change {
  mark: Mark;
  on: boolean;
  ask: (on: boolean) => Promise<ApiAnswer>;
  /** Before the service's own words. */
  failure: string;
}

/** True when the service agreed; otherwise the person is told why not. */
async function ask({ ask, failure }: Change, on: boolean): Promise<boolean> {
  const { code, error } = await ask(on);
  if (code === 1) return true;
  ToastService.error(error ? `${failure}，${error}` : failure);
  return false;
}

/** Shows the change everywhere at once; when the service refuses, it is taken back and the person told why. */
function change(wanted: Change): void {
  if (takesBack(wanted.mark, wanted.on)) return;
  if (!UserSessionService.checkLogin(() => change(wanted))) return;
  void viewerMarks.change(wanted.mark, wanted.on, (on) => ask(wanted, on));
}

const following = (userId: number, on: boolean): Change => ({
  mark: marks.followedUser(userId),
  on,
  ask: (wanted) => (wanted ? SocialAPI.addFollow(userId) : SocialAPI.removeFollow(userId)),
  failure: on ? '关注失败' : '取消关注失败',
});

/** What the viewer does to videos, posts and people. Each asks whoever is not signed in to do that first. */
export const viewerActions = {
  like: (hash: string, on: boolean): void =>
    change({
      mark: marks.likedVideo(hash),
      on,
      ask: (wanted) => (wanted ? SocialAPI.addLike(hash) : SocialAPI.removeLike(hash)),
      failure: on ? '点赞失败' : '取消点赞失败',
    }),
  favourite: (hash: string, on: boolean): void =>
    change({
      mark: marks.favouritedVideo(hash),
      on,
      ask: (wanted) => (wanted ? SocialAPI.addFavorite(hash) : SocialAPI.removeFavorite(hash)),
      failure: on ? '收藏失败' : '取消收藏失败',
    }),
  likeThread: (hash: string, on: boolean): void =>
    change({
      mark: marks.likedThread(hash),
      on,
      ask: async (wanted) => {
        const answer = await (wanted ? CommunityAPI.like(hash) : CommunityAPI.unlike(hash));
        return { ...answer, error: answer.error || '未知原因' };
      },
      failure: on ? '点赞失败' : '取消点赞失败',
    }),
  follow: (userId: number, on: boolean): void => change(following(userId, on)),
  /** For a button that waits for the answer before it changes. */
  async askToFollow(userId: number, on: boolean): Promise<boolean> {
    if (!UserSessionService.checkLogin(() => viewerActions.follow(userId, on))) return false;
    const wanted = following(userId, on);
    if (takesBack(wanted.mark, on)) return false;
    const isDone = await ask(wanted, on);
    showsNow(wanted.mark);
    return isDone;
  },
};
