import { navigator } from '@/core/router/navigator';
import { OrderAPI } from '@/core/services/api/api_order';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { fenOf } from '../money/money';

interface NxWalletState {
  /** In yuan, as the service writes it; undefined until it has answered. */
  balance: string | undefined;
  /** The wallet's own page; empty until the service has answered. */
  url: string;
}

/** The person's account at the NX wallet, which lies outside of this service. */
export class NxWallet extends Store<NxWalletState> {
  private readonly questions = new Questions();

  constructor() {
    super({ balance: undefined, url: '' });
  }

  async load(): Promise<void> {
    await Promise.all([this.loadBalance(), this.loadAddress()]);
  }

  covers(fen: number): boolean {
    return (fenOf(this.state.balance) ?? 0) >= fen;
  }

  /** Opens the wallet's page. What was changed there counts when it closes. */
  async open(): Promise<void> {
    // Nobody goes elsewhere meanwhile, or asks for it twice.
    if (this.state.url === '') await runWithLoading('正在打开NX钱包...', () => this.loadAddress());
    const { url } = this.state;
    if (url === '') return ToastService.error('NX钱包暂时无法打开，请稍后重试');
    await navigator.push('/web', { title: 'NX钱包', url });
    await Promise.all([UserSessionService.refreshUserInfo(), this.loadBalance()]);
  }

  async loadBalance(): Promise<void> {
    const counts = this.questions.ask();
    const { code, data } = await OrderAPI.getNxpayBalance();
    if (code === 1 && counts()) this.set({ balance: String(data?.balance ?? '') });
  }

  private async loadAddress(): Promise<void> {
    const { code, data } = await OrderAPI.enterNxpay();
    if (code === 1) this.set({ url: String(data?.url ?? '') });
  }
}
