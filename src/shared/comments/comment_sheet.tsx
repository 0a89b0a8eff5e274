import { type Entry, navigator } from '@/core/router/navigator';
import type { VideoModel } from '@/domain/models/video';
import { Sheet } from '@/kit/dialogs/sheet';
import { CommentModal, type CommentModalProps } from './comment_modal';
import styles from './comment_sheet.module.css';

interface CommentSheetOptions extends Partial<Omit<CommentModalProps, 'video'>> {
  /** As a CSS length; `cqh` is a hundredth of the height that the keyboard leaves. */
  height?: string;
}

/** Its upper edge stays where it is when the keyboard comes and goes. */
const usual = 'calc(100cqh - 0.36 * var(--screen-height, 100cqh))';

/** Opens a video's comments over the lower part of the screen; the film goes on above them. */
export const showComments = (
  video: VideoModel,
  { height = usual, onVipRequired, dataSource }: CommentSheetOptions = {},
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
