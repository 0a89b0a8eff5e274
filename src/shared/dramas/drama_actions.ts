import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { UserSessionService } from '@/core/services/user_session_service';
import { marks, showsNow, takesBack, viewerMarks } from '@/core/state/viewer_marks';
import { AiDramaJson } from '@/domain/models/ai_drama/json';
import { ToastService } from '@/kit/toast/toast_service';

const failed = '操作失败，请稍后再试';
const tooOften = -2;
const refused = -4;

/** The dramas whose favourite mark is on its way. */
const changing = new Set<number>();

export const AiDramaFavoriteAction = {
  /**
   * Puts a drama among the favourites or takes it out. Answers whether it is one now, as the service says, or as was
   * wanted where it only says that this worked; undefined when it was refused.
   */
  async update(dramaId: number, on: boolean, { showError = true } = {}): Promise<boolean | undefined> {
    const { code, data, error } = await AiDramaApiRepository.setFavorite(dramaId, on);
    if (code === 1) {
      const answered = AiDramaJson.toMap(data)?.is_favorite;
      const isFavorite = typeof answered === 'boolean' ? answered : on;
      viewerMarks.set(marks.favouritedDrama(dramaId), isFavorite);
      return isFavorite;
    }
    if (!showError || code === -6 || code === -7) return undefined;
    const reason = code === refused ? error?.trim() : '';
    ToastService.error(code === tooOften ? '操作频繁，请稍后再试' : reason || failed);
    return undefined;
  },
};

/** What the viewer does with a drama. Each asks whoever is not signed in to do that first. */
export const dramaActions = {
  like(dramaId: number, on: boolean): void {
    if (takesBack(marks.likedDrama(dramaId), on)) return;
    if (!UserSessionService.checkLogin(() => dramaActions.like(dramaId, on))) return;
    void viewerMarks.change(marks.likedDrama(dramaId), on, async (wanted) => {
      const { code } = await AiDramaApiRepository.setLike(dramaId, wanted);
      if (code === 1) return true;
      ToastService.error(failed);
      return false;
    });
  },

  /** A tap while the last one is on its way does nothing. */
  async favorite(dramaId: number, on: boolean): Promise<void> {
    if (changing.has(dramaId) || takesBack(marks.favouritedDrama(dramaId), on)) return;
    if (!UserSessionService.checkLogin(() => void dramaActions.favorite(dramaId, on))) return;
    changing.add(dramaId);
    await AiDramaFavoriteAction.update(dramaId, on).finally(() => changing.delete(dramaId));
    showsNow(marks.favouritedDrama(dramaId));
  },
};
