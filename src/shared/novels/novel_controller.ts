/*
 * Holds the state of one chapter and leads its purchase. What the repository answers passes
 * through take, which sets the novel and marks a bought one for the viewer. A purchase makes sure
 * of a price, has the viewer agree to it, checks the balance and pays; the outcome then leads to a
 * new load, a top-up or a message. The reviews load beside all this in a list of their own.
 */
import { reasonOf } from '@/core/errors/reason_of';
import type { RouteArgs } from '@/core/router/routes';
import { HapticService } from '@/core/services/device/haptic_service';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { NovelRepository } from '@/data/repositories/novel_repository';
import type { Comment } from '@/domain/models/community';
import { type NovelItem, parseNovel } from '@/domain/models/novel';
import { isObject } from '@/domain/parse';
import { PagedList } from '@/kit/paged/paged_list';
import { ToastService } from '@/kit/toast/toast_service';
import { noPrice } from '../money/money';
import { agreeOn } from '../paying/agree_on';
import { coversNow, offerTopUp } from '../paying/offer_top_up';
import { payOnce } from '../paying/pay_once';
import { askToBuy } from './ask_to_buy';

interface NovelState {
  novel: NovelItem | undefined;
  /** Why there is nothing to read. */
  failure: string | undefined;
  /** It was paid for, but the whole text has not come yet. */
  awaitsText: boolean;
}

/** One chapter: its text, its price and what its readers say. */
export class NovelController extends Store<NovelState> {
  readonly reviews: PagedList<Comment>;
  readonly hash: string;
  private isBuying = false;

  /**
   * A post in the arguments is shown at once and saves the first load; with only a hash the
   * chapter is fetched.
   */
  constructor(args: RouteArgs<'/novel/detail'>) {
    const post = isObject(args?.post) ? args.post : undefined;
    const novel = post && parseNovel(post);
    super({ novel, failure: undefined, awaitsText: false });
    this.hash = novel?.thread.hash ?? args?.hash ?? '';
    this.reviews = new PagedList({
      key: ({ id }) => id,
      load: async (cursor) => {
        try {
          return await NovelRepository.loadComments(this.hash, cursor);
        } catch (error) {
          // Handed back as a value, so the list gets the reason as an answer and not as a
          // rejection.
          return { failure: reasonOf(error, '书评加载失败') };
        }
      },
    });
    if (!novel) void this.load();
    if (this.hash !== '') void this.reviews.refresh();
  }

  /**
   * A failure leaves the novel in state as it was, so a chapter already on the page stays
   * readable.
   */
  readonly load = async (): Promise<void> => {
    this.set({ failure: undefined });
    try {
      this.take(await NovelRepository.fetchNovelDetail(this.hash));
    } catch (error) {
      this.set({ failure: reasonOf(error, '小说加载失败') });
    }
  };

  /** A reward stands among the reviews, too. */
  readonly renew = (): void => {
    void this.load();
    void this.reviews.refresh();
  };

  /** Asks first, then takes the price from the wallet, once. */
  readonly unlock = async (): Promise<void> => {
    // The callback starts unlock from the beginning. The flag must still be false here, or that
    // second run would be turned away.
    if (!this.state.novel || this.isBuying || !UserSessionService.checkLogin(() => void this.unlock())) return;
    this.isBuying = true;
    HapticService.mediumImpact();
    try {
      // A price that could not be read is asked for again.
      if (this.state.novel.priceFen < 1) await this.load();
      if (this.state.novel.priceFen < 1) return ToastService.error(noPrice);
      const sale = { sumOf: ({ priceFen }: NovelItem) => priceFen, latest: this.latest };
      const novel = await agreeOn(this.state.novel, sale, askToBuy);
      if (!novel) return;
      if (!novel.contentLocked) return ToastService.success('您已解锁全文');
      if (await coversNow(novel.priceFen)) await this.pay(novel);
      else await offerTopUp();
    } finally {
      // The early returns above pass here too, so a refusal or a missing price doesn't block the
      // next try.
      this.isBuying = false;
    }
  };

  override dispose(): void {
    this.reviews.dispose();
    super.dispose();
  }

  private take(novel: NovelItem): void {
    // Can only end the waiting, not start it: true stays true while the text is locked and turns
    // false with the first unlocked answer.
    this.set({ novel, awaitsText: this.state.awaitsText && novel.contentLocked });
    // A free chapter is unlocked as well, hence the test for isPaid.
    if (novel.isPaid && !novel.contentLocked) viewerMarks.set(marks.boughtThread(this.hash), true);
  }

  private readonly latest = async (known: NovelItem): Promise<NovelItem> => {
    // When the reading fails, the known novel stands in and the purchase can go on.
    const novel = await NovelRepository.fetchNovelDetail(this.hash).catch(() => known);
    // Without a readable price the service says how things stand.
    if (novel.contentLocked && novel.priceFen < 1) return known;
    this.take(novel);
    // Once unlocked, the known price is kept, so sumOf gives the same sum as before and only the
    // lock differs.
    return novel.contentLocked ? novel : { ...known, contentLocked: false };
  };

  private async pay(novel: NovelItem): Promise<void> {
    const payment = await payOnce(
      { kind: 'chapter', hash: this.hash, title: novel.title, sum: novel.priceFen },
      { loading: '解锁中...', onPaidLater: () => void this.load() },
    );
    if (payment?.state === 'done') {
      ToastService.success('购买成功，已为你展开完整正文');
      // Set before the load, so that a chapter which still comes back locked shows the waiting
      // wall and not the pay button again.
      this.set({ awaitsText: true });
      await this.load();
    } else if (payment?.reason.includes('余额不足')) {
      await offerTopUp();
    } else if (payment) {
      ToastService.error(payment.reason);
      // It may have been bought on another device.
      await this.load();
    }
  }
}
