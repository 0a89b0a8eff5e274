/*
 * Holds the amount of one withdrawal, checks it against its rules and sends it. The form reads the
 * amount through textFor and amountFor, and changes it through type, choose and takeAll. On submit
 * the order is rounding, the checks of whyNot, the phone number and then payment; each step may
 * end the attempt with a message. The available balance isn't stored but passed in at each call,
 * so an untouched field follows it.
 */
import { withReason } from '@/core/errors/reason_of';
import { type Entry, navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { fenOf, price, yuan } from '@/shared/money/money';
import { payOnce } from '@/shared/paying/pay_once';
import { firstAmount, largestAmount, mostText, type WithdrawalRules } from './withdrawal_rules';
import { WithdrawalTimeUtils } from './withdrawal_time_utils';

/** One amount on its way out. Until somebody touches the field, it holds what there is. */
export class WithdrawalController extends Store<{ typed: string | undefined }> {
  constructor(
    readonly rules: WithdrawalRules,
    private readonly entry: Entry,
  ) {
    super({ typed: undefined });
  }

  /**
   * Only undefined falls back to the suggestion, so a field that the person has cleared stays
   * cleared.
   */
  textFor(available: number): string {
    return this.state.typed ?? this.written(firstAmount(this.rules, available));
  }

  /**
   * A text that can't be read as a sum counts as 0.
   */
  amountFor = (available: number): number => fenOf(this.textFor(available)) ?? 0;

  type = (typed: string): void => this.set({ typed });

  choose = (amount: number): void => this.set({ typed: yuan(amount) });

  takeAll(available: number): void {
    this.set({ typed: this.written(largestAmount(this.rules, available)) });
  }

  /** Where only whole yuan go out, none but whole ones are offered. */
  private written(amount: number): string {
    // With a step of 100, 80050 fen lose the remainder of 50 and are written as 80000 fen. Rules
    // that don't round keep the fen.
    const { rounds, step } = this.rules;
    return rounds ? price(amount - (amount % step)) : yuan(amount);
  }

  async submit(available: number): Promise<void> {
    const amount = this.amountFor(available);
    const { rules } = this;
    // Comes before whyNot, which skips the step check for rules that round. 50050 fen turn into
    // 50000 in the field and nothing is sent; the person sees the new amount and has to confirm
    // again.
    if (rules.rounds && amount % rules.step !== 0) {
      const rounded = price(amount - (amount % rules.step));
      this.set({ typed: rounded });
      ToastService.error(`提现金额只支持整数，已为您取整为 ${rounded} 元`);
      return;
    }
    const refusal = this.whyNot(amount, available);
    if (refusal) return ToastService.error(refusal);
    // Read from the current user at the moment of sending, so a number bound in the meantime
    // counts.
    if (rules.needsPhone && !BlocObj.user.currentUser?.phone) {
      KxDialog.alert('当前身份卡未绑定手机号，请绑定手机号后再提现', {
        yes: '去绑定',
        yesCallBack: () => void navigator.push('/my/bindphone'),
      });
      return;
    }
    await this.send(amount);
  }

  /** Why the amount can't go out now. */
  whyNot(amount: number, available: number): string | undefined {
    // The first reason found wins. With 35050 fen typed and available under nxRules, the balance
    // suffices but 15050 remain beside the step of 20000, so the step is named, though the least
    // amount is met.
    const { payType, least, most, step, rounds, tooMuch } = this.rules;
    const now = phone.now();
    if (payType === 'nxpay' && !WithdrawalTimeUtils.isWithinWithdrawalTime(now))
      return `目前仅在${WithdrawalTimeUtils.hours}可以提现，${WithdrawalTimeUtils.getNextAvailableTimeMessage(now)}`;
    if (amount > available) return tooMuch;
    if (!rounds && amount % step !== 0) return `申请提现金额必须是${price(step)}的整数倍！`;
    if (amount < least) return `单次申请提现金额不得少于${price(least)}元`;
    return amount > most ? `单次申请提现金额不得大于${mostText(this.rules)}元` : undefined;
  }

  private async send(amount: number): Promise<void> {
    const { payType, promise, history } = this.rules;
    const withdrawal = await payOnce(
      { kind: 'withdrawal', sum: amount, payType },
      { loading: '正在提交...', onPaidLater: () => this.set({ typed: '' }) },
    );
    // Without a result there is neither a message nor a change of page.
    if (!withdrawal) return;
    if (withdrawal.state === 'refused') return ToastService.error(withReason('提现失败', withdrawal.reason));
    const args = {
      title: '提现发起成功',
      content: promise,
      okText: '查看提现记录',
      cancelText: '关闭',
      okCallback: (page: Entry) => page.leadTo(history),
    };
    this.entry.replace('/success', args);
  }
}
