import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { AiDramaApiException, AiDramaBuyInfo } from '@/domain/models/ai_drama/answers';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { yuan } from '@/shared/money/money';
import { offerTopUp } from '@/shared/paying/offer_top_up';
import { payOnce } from '@/shared/paying/pay_once';

interface PurchaseState {
  offer: AiDramaBuyInfo | undefined;
  loading: boolean;
  buying: boolean;
  /** Why there is no offer, or why it was not bought. */
  error: string;
}

const refused = -4;

const wordsFor = ({ mode, youPrice }: AiDramaBuyInfo) =>
  mode === 2
    ? { title: '购买整部', text: `是否支付${yuan(youPrice)}元解锁整部短剧？` }
    : { title: '购买本集', text: `是否支付${yuan(youPrice)}元解锁本集？` };

/** The offer for one locked episode: that episode or the whole drama, paid from the wallet. */
export class PurchaseController extends Store<PurchaseState> {
  private isAsking = false;

  constructor(
    private readonly dramaId: number,
    private readonly episodeId: number,
    /** The episode may be open now: the service is to be asked again. */
    private readonly onPurchased: () => void,
  ) {
    super({ offer: undefined, loading: false, buying: false, error: '' });
  }

  async load(): Promise<void> {
    if (this.state.loading || this.state.buying) return;
    this.set({ loading: true, error: '' });
    try {
      const offer = AiDramaBuyInfo.fromResponse(await AiDramaApiRepository.getBuyInfo(this.dramaId, this.episodeId));
      if (offer.episode.id === this.episodeId) this.set({ offer });
      else this.set({ offer: undefined, error: '购买信息与当前剧集不一致' });
    } catch (failure) {
      if (!(failure instanceof AiDramaApiException)) throw failure;
      this.set({ offer: undefined, error: failure.error });
    } finally {
      this.set({ loading: false });
    }
  }

  /** Asks first. A second tap does nothing. */
  async buy(): Promise<void> {
    const { offer, loading, buying } = this.state;
    if (!offer || loading || buying || this.isAsking) return;
    if (!UserSessionService.checkLogin(() => void this.load())) return;
    this.isAsking = true;
    try {
      if (!offer.balanceEnough) {
        // The money may have arrived without this client's doing.
        if (await offerTopUp()) await this.load();
      } else if ((await KxDialog.ask({ ...wordsFor(offer), yes: '确认支付' })) && !this.disposed) {
        await this.pay(offer);
      }
    } finally {
      this.isAsking = false;
    }
  }

  private async pay({ mode, youPrice }: AiDramaBuyInfo): Promise<void> {
    this.set({ buying: true, error: '' });
    const payment = await payOnce(
      { kind: 'episode', drama: this.dramaId, episode: this.episodeId, isWhole: mode === 2, sum: youPrice },
      { onPaidLater: this.onPurchased },
    );
    this.set({ buying: false });
    if (payment?.state === 'done') return this.onPurchased();
    if (!payment || this.disposed) return;
    if (payment.code === refused) {
      // It may have been bought elsewhere, or cost something else by now.
      ToastService.error(payment.reason);
      return this.onPurchased();
    }
    await this.load();
    if (this.state.offer) this.set({ error: payment.reason });
  }
}
