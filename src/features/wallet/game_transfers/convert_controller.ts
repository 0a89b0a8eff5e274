/*
 * Holds the amount typed for one transfer and sends it. Its own state is just the text; the
 * platform and the money there live in the `wallets` store it creates, so whoever shows both must
 * subscribe to both and load the wallets.
 */
import { withReason } from '@/core/errors/reason_of';
import type { Entry } from '@/core/router/navigator';
import { Store } from '@/core/state/notifier';
import type { GamePlatform } from '@/domain/models/game';
import { ToastService } from '@/kit/toast/toast_service';
import { fenOf, yuan } from '@/shared/money/money';
import { payOnce } from '@/shared/paying/pay_once';
import { GameWallets } from './game_wallets';

/** One amount on its way into a game or out of it. */
export class ConvertController extends Store<{ text: string }> {
  readonly wallets: GameWallets;

  constructor(
    private readonly entry: Entry,
    readonly rollin: boolean,
    platform: GamePlatform,
  ) {
    super({ text: '' });
    this.wallets = new GameWallets(platform);
  }

  get amount(): number {
    // Text that cannot be read as a sum counts as 0, which the page's button refuses.
    return fenOf(this.state.text) ?? 0;
  }

  choose(amount: number): void {
    this.set({ text: yuan(amount) });
  }

  async submit(): Promise<void> {
    // Read once before the wait, so the success page names the sum that was sent even if the text
    // changes meanwhile.
    const { amount, rollin } = this;
    const { platform_code: platform } = this.wallets.state.selected;
    if (platform === '') return ToastService.error('请选择游戏平台');
    const word = rollin ? '转入' : '转出';
    const kind = rollin ? 'into game' : 'out of game';
    // Nobody sends the same once more by mistake.
    const onPaidLater = () => this.set({ text: '' });
    const transfer = await payOnce({ kind, sum: amount, platform }, { loading: '正在提交...', onPaidLater });
    // Without a result it ends silently and leaves the typed text in place.
    if (!transfer) return;
    if (transfer.state === 'refused') {
      void this.wallets.refresh();
      return ToastService.error(withReason(`${word}失败`, transfer.reason));
    }
    const sum = `¥${yuan(amount)}`;
    const args = {
      title: `${word}成功`,
      content: rollin ? `成功从钱包余额转入 ${sum} 到游戏账户中` : `成功从游戏账户转出 ${sum} 到钱包余额中`,
      okText: '查看转换记录',
      cancelText: '关闭',
      okCallback: (page: Entry) => page.leadTo('/my/convert_order'),
    };
    this.entry.replace('/success', args);
  }
}
