/*
 * Holds the text of a comment on one post and sends it. `open` checks login and level before it
 * shows the sheet with this writer as its state. `submit` then trims and measures the text, locks
 * the writer, sends, and ends in `taken` or `fail`, both of which unlock it.
 */
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { isHighestLevelMember } from '@/core/state/user_bloc';
import { ToastService } from '@/kit/toast/toast_service';
import { offerCommenting } from '../comments/comment_sheet';
import { type CommentWriter, type ComposerState, showCommentBottomSheet } from '../comments/composer';
import { commentOnPost, type Saying } from './comment_on_post';

const longest = 255;

/** Writes comments on one post. They are reviewed before anybody sees them. */
export class ThreadCommentWriter extends Store<ComposerState> implements CommentWriter {
  /**
   * No limit is given here; `submit` measures the length and answers with an error.
   */
  readonly maxLength = undefined;
  readonly placeholder = '说点什么...';
  readonly isForPost = true;

  constructor(
    private readonly hash: string,
    /** A comment was taken. */
    private readonly onSent: () => void,
    private readonly kind: Saying = 'post comment',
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
    // Spreading counts code points, so an emoji that takes two units of `length` counts once.
    if ([...text].length > longest) return this.fail(`评论最多 ${longest} 字`);
    this.set({ isSubmitting: true, inputError: '' });
    const sent = await commentOnPost(this.hash, text, this.kind);
    if (sent?.state === 'refused') return this.fail(`评论发布失败，${sent.reason}`);
    // The outcome is not known yet, or there is none. The text stays with the reason beside it,
    // and if `end` later resolves to `done`, it is cleared after all.
    if (sent?.state !== 'done') {
      void sent?.end?.then(({ state }) => state === 'done' && this.taken(text));
      return this.fail(sent?.reason ?? '');
    }
    ToastService.success('评论已提交审核');
    this.taken(text);
    this.onSent();
    return true;
  }

  private taken(text: string): void {
    // What was typed in the meantime stays.
    const isSame = this.state.text.trim() === text;
    // Compares trimmed text, as `submit` sent it trimmed; spaces added around it since then do not
    // keep it.
    this.set({ isSubmitting: false, inputError: '', text: isSame ? '' : this.state.text });
  }

  /**
   * Returns the literal `false` so that `submit` can unlock, show the error and answer in one
   * statement.
   */
  private fail(inputError: string): false {
    this.set({ isSubmitting: false, inputError });
    return false;
  }
}
