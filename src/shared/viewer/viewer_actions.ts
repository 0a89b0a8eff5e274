import { SocialAPI } from '@/core/services/api_community';
import { UserSessionService } from '@/core/services/user_session_service';
import { type Mark, viewerMarks } from '@/core/state/viewer_marks';
import type { ApiAnswer } from '@/domain/api_answer';
import { ToastService } from '../toast/toast_service';

interface Change {
  mark: Mark;
  on: boolean;
  ask: (on: boolean) => Promise<ApiAnswer>;
  /** Before the service's own words. */
  failure: string;
}

/** Shows the change everywhere at once; when the service refuses, it is taken back and the person told why. */
function change({ mark, on, ask, failure }: Change): void {
  if (!UserSessionService.checkLogin(() => change({ mark, on, ask, failure }))) return;
  void viewerMarks.change(mark, on, async (wanted) => {
    const { code, error } = await ask(wanted);
    if (code === 1) return true;
    ToastService.error(error ? `${failure}，${error}` : failure);
    UserSessionService.loginOut(code);
    return false;
  });
}

/** What the viewer does to videos and people. Each asks whoever is not signed in to do that first. */
export const viewerActions = {
  like: (hash: string, on: boolean): void =>
    change({
      mark: `liked video ${hash}`,
      on,
      ask: (wanted) => (wanted ? SocialAPI.addLike(hash) : SocialAPI.removeLike(hash)),
      failure: on ? '点赞失败' : '取消点赞失败',
    }),
  favourite: (hash: string, on: boolean): void =>
    change({
      mark: `favourited video ${hash}`,
      on,
      ask: (wanted) => (wanted ? SocialAPI.addFavorite(hash) : SocialAPI.removeFavorite(hash)),
      failure: on ? '收藏失败' : '取消收藏失败',
    }),
  follow: (userId: number, on: boolean): void =>
    change({
      mark: `followed user ${userId}`,
      on,
      ask: (wanted) => (wanted ? SocialAPI.addFollow(userId) : SocialAPI.removeFollow(userId)),
      failure: on ? '关注失败' : '取消关注失败',
    }),
};
