import { CatalogCache } from '@/core/globals/catalog_cache';
import { type Entry, navigator } from '@/core/router/navigator';
import type { VideoModel } from '@/domain/models/video';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { Sheet } from '@/kit/dialogs/sheet';
import { CommentModal, type CommentModalProps } from './comment_modal';
import styles from './comment_sheet.module.css';

/** Only the highest level may comment; where all four plans are on sale, the first one gives it. */
export function offerCommenting(): void {
  const [best, ...others] = CatalogCache.pricePlans;
  const name = best && others.length === 3 ? best.name : 'SVIP';
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), {
    text: `需要开通"${name}"才能发布评论`,
    yes: '去开通',
  });
}

interface CommentSheetOptions extends Partial<Omit<CommentModalProps, 'video'>> {
  /** As a CSS length; `cqh` is a hundredth of the phone's height. */
  height?: string;
}

/** Opens a video's comments over the lower part of the screen; the film goes on above them. */
export const showComments = (
  video: VideoModel,
  { height = '64cqh', onVipRequired = offerCommenting, dataSource }: CommentSheetOptions = {},
): Entry =>
  navigator.open({
    kind: 'sheet',
    name: 'comments',
    shade: 0,
    view: () => (
      <Sheet>
        <div className={styles.place} style={{ height }}>
          <CommentModal video={video} onVipRequired={onVipRequired} dataSource={dataSource} />
        </div>
      </Sheet>
    ),
  });
