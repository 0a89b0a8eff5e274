/*
 * Draws the bar under a post with its four actions. Commenting and rewarding are left to the page
 * through callbacks, and liking to the shared button. Sharing is done here: the phone's own share
 * comes first, and copying the text is the way out when that does not succeed.
 */
import { Gift, Share2 } from 'lucide-react';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import type { Thread } from '@/domain/models/community';
import { withSigns } from '@/kit/emoji/emoji_codes';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { phone } from '@/platform/phone';
import { ThreadLikeButton } from '@/shared/threads/thread_item';
import styles from './thread_bottom_bar.module.css';

async function share({ title, content }: Thread): Promise<void> {
  // Empty parts are dropped before joining, so a post without a title does not begin with a line
  // break; title and content otherwise stand on two lines.
  const text = withSigns([title.trim(), content.trim()].filter((part) => part !== '').join('\n'));
  // Ends here when there is nothing to share or the phone has shared it. A share that throws
  // counts as false and goes on to the copy.
  if (text === '' || (await phone.share({ text, subject: withSigns(title) }).catch(() => false))) return;
  // The toast waits for the copy to succeed, so it does not promise text that cannot be pasted.
  if (await copyPlainText(text)) ToastService.show('帖子内容已复制，可粘贴分享', { length: 'long' });
}

interface ThreadBottomBarProps {
  thread: Thread;
  onComment: () => void;
  onReward: () => void;
}

/** Stays under the post: the way to write, and what else can be done. */
export const ThreadBottomBar = ({ thread, onComment, onReward }: ThreadBottomBarProps) => (
  <footer className={styles.dock}>
    <button type="button" className={styles.say} data-testid="thread_fixed_comment_input" onClick={onComment}>
      写下你的评论...
      <b data-testid="thread_fixed_comment_send">发送</b>
    </button>
    <span data-testid="thread_fixed_like" className={styles.do}>
      <ThreadLikeButton thread={thread} size={22} />
    </span>
    <button
      type="button"
      title="打赏作者"
      className={`${styles.do} ${styles.gift}`}
      data-testid="thread_fixed_gift"
      onClick={onReward}
    >
      <Icon of={Gift} size={22} />
      打赏
    </button>
    <button type="button" className={styles.do} data-testid="thread_fixed_share" onClick={() => void share(thread)}>
      <Icon of={Share2} size={22} />
      分享
    </button>
  </footer>
);
