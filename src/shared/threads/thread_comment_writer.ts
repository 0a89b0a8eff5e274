import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { isHighestLevelMember } from '@/core/state/user_bloc';
import { ToastService } from '@/kit/toast/toast_service';
import { offerCommenting } from '../comments/comment_sheet';
import { type CommentWriter, type ComposerState, showCommentBottomSheet } from '../comments/composer';
import { commentOnPost } from './comment_on_post';

const longest = 255;

/** Writes comments on one post. They are reviewed before anybody sees them. */
export class ThreadCommentWriter extends Store<ComposerState> implements CommentWriter {
  readonly maxLength = undefined;
  readonly placeholder = '说点什么...';

  constructor(
    private readonly hash: string,
    /** A comment was taken. */
    private readonly onSent: () => void,
  ) {
    super({ text: '', isSubmitting: false, inputError: '' });
  }

  /** Opens the sheet for members of the highest level; others are shown the way to it. */
  readonly open = (): void => {
    if (!UserSessionService.checkLogin(this.open)) return;
    if (isHighestLevelMember(BlocObj.user.currentUser)) showCommentBottomSheet(this);
    else offerCommenting();
  };

  async submit(): Promise<boolean> {
    const text = this.state.text.trim();
    if (text === '' || this.state.isSubmitting) return false;
    if ([...text].length > longest) return this.fail(`评论最多 ${longest} 字`);
    this.set({ isSubmitting: true, inputError: '' });
    const { code, error } = await commentOnPost(this.hash, text);
    if (code !== 1) {
      return this.fail(`评论发布失败，${error || '未知原因'}`);
    }
    ToastService.success('评论已提交审核');
    // What was typed in the meantime stays.
    this.set({ isSubmitting: false, text: this.state.text.trim() === text ? '' : this.state.text });
    this.onSent();
    return true;
  }

  private fail(inputError: string): false {
    this.set({ isSubmitting: false, inputError });
    return false;
  }
}
