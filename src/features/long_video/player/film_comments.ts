import { CatalogCache } from '@/core/globals/catalog_cache';
import { navigator } from '@/core/router/navigator';
import type { VideoModel } from '@/domain/models/video';
import { showComments } from '@/shared/comments/comment_sheet';
import { KxDialog } from '@/shared/dialogs/kx_dialog';

/** Only the highest level may comment; with four plans on sale the first one gives it. */
function offerMembership(): void {
  const [best, ...others] = CatalogCache.pricePlans;
  const text = best && others.length === 3 ? `需要开通"${best.name}"才能发布评论` : '最高等级的会员才能发布评论';
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), { text, yes: '去开通' });
}

/** The comments below the film, which stays in sight. */
export const showFilmComments = (video: VideoModel): void =>
  void showComments(video, {
    height: 'calc(100cqh - 56.25cqw - var(--safe-top) - 24 * var(--dp))',
    onVipRequired: offerMembership,
  });
