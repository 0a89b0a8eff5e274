import { CatalogCache } from '@/core/globals/catalog_cache';
import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { isHighestLevelMember } from '@/core/state/user_bloc';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import type { Outcome } from '../once/once';
import { CommentDrafts } from './comment_drafts';

/** Where comments go, and what is so only there. */
export interface CommentPlace {
  /** What is talked about. */
  readonly about: string;
  submit(text: string): Promise<Outcome | undefined>;
  /** What is said of a comment that was taken. */
  readonly thanks: string;
  /** Everybody who is signed in may write; elsewhere only members of the highest level. */
  readonly isForAll?: boolean;
  /** In characters, with what is said of more. */
  readonly limit?: { longest: number; refusal: string };
  /** The field itself takes no more. */
  readonly isFieldLimited?: boolean;
  readonly placeholder?: string;
  /** Over a darker page, and the button says what it does. */
  readonly isPost?: boolean;
}

/** The service counts what it is sent, where an emoji of the client's own is a code. */
export const placesOf = (text: string): number => [...text].length;

interface ComposerState {
  /** Stays when the composer is closed, for the next time. */
  text: string;
  isSubmitting: boolean;
  inputError: string;
}

/** Only the highest level may comment; where all four plans are on sale, the first one gives it. */
function offerCommenting(): void {
  const [best, ...others] = CatalogCache.pricePlans;
  const name = best && others.length === 3 ? best.name : 'SVIP';
  void KxDialog.showCustomDialog(() => void navigator.push('/my/vip'), {
    text: `需要开通"${name}"才能发布评论`,
    yes: '去开通',
  });
}

/** Holds the words that somebody writes in one place, and sends them. */
export class CommentWriter extends Store<ComposerState> {
  constructor(
    readonly place: CommentPlace,
    /** A comment was taken; late, when its person had been told that this takes longer. */
    private readonly onTaken: (isLate: boolean) => void,
    private readonly onVipRequired = offerCommenting,
  ) {
    super({ text: '', isSubmitting: false, inputError: '' });
    this.set({ text: CommentDrafts.of(place.about) });
    // What is on its way is no draft any more.
    this.subscribe(() => CommentDrafts.keep(place.about, this.state.isSubmitting ? '' : this.state.text));
  }

  /** Whether the person may write; otherwise they are shown the way to it, and `goOn` runs once they have signed in. */
  mayWrite(goOn?: () => void): boolean {
    if (!UserSessionService.checkLogin(goOn)) return false;
    if (this.place.isForAll || isHighestLevelMember(BlocObj.user.currentUser)) return true;
    this.onVipRequired();
    return false;
  }

  /** True once the comment is taken: it then stands in the list, or waits for its review. */
  async submit(): Promise<boolean> {
    const { about, limit, thanks } = this.place;
    const text = this.state.text.trim();
    if (text === '' || this.state.isSubmitting) return false;
    if (limit && placesOf(text) > limit.longest) return this.fail(limit.refusal);
    this.set({ isSubmitting: true, inputError: '' });
    const sent = await this.place.submit(text);
    if (sent?.state === 'done') {
      this.taken(text, false);
      if (this.disposed) return false;
      ToastService.success(thanks);
      return true;
    }
    // Whoever reads that it is on its way reads here, too, what has become of it.
    if (sent?.state === 'unclear')
      void sent.end?.then((end) => (end.state === 'done' ? this.taken(text, true) : this.fail(end.reason)));
    if (this.disposed && sent?.state === 'refused' && CommentDrafts.of(about) === '') CommentDrafts.keep(about, text);
    return this.fail(sent?.reason ?? '');
  }

  private taken(text: string, isLate: boolean): void {
    const { about } = this.place;
    if (CommentDrafts.of(about).trim() === text) CommentDrafts.keep(about, '');
    // What was typed in the meantime stays.
    const isSame = this.state.text.trim() === text;
    this.set({ isSubmitting: false, inputError: '', text: isSame ? '' : this.state.text });
    this.onTaken(isLate);
  }

  private fail(inputError: string): false {
    this.set({ isSubmitting: false, inputError });
    return false;
  }
}
