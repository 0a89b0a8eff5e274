import { OrderAPI } from '@/core/services/api/api_order';
import { Store } from '@/core/state/notifier';
import { wait } from '@/core/utils/wait';
import { noAnswer } from '@/domain/api_answer';
import { isObject } from '@/domain/parse';
import { phone } from '@/platform/phone';

const every = 2000;
/** An order can be paid for so long; money that was on its way may still arrive. */
const open = 30 * 60_000;
const everyWhenLapsed = 60_000;
/** The order is gone. Any other refusal is about the question, and it is asked again. */
const goneCodes: ReadonlySet<number> = new Set([402, 403]);

/** How an order stands: paid, still open, or why that can't be said. It is final when the service has given it up. */
export async function askForPayment(
  orderNumber: string,
): Promise<'paid' | 'open' | { trouble: string; isFinal: boolean }> {
  const { code, data, error } = await OrderAPI.getStatus(orderNumber);
  if (code === noAnswer) return { trouble: '网络中断，恢复后会继续确认', isFinal: false };
  if (goneCodes.has(code)) return { trouble: error || '订单已失效', isFinal: true };
  if (code !== 1) return { trouble: '暂时无法确认订单，会继续查询', isFinal: false };
  return isObject(data?.order) && Number(data.order.pay_time) > 0 ? 'paid' : 'open';
}

/** Asks for a new order's payment every two seconds, and at once when the client is in front again. */
export class OrderWatch extends Store<{ trouble: string; hasLapsed: boolean }> {
  private readonly begun = phone.now();
  private wake = () => {};
  private readonly stop: () => void;

  constructor(
    private readonly orderNumber: string,
    private readonly onPaid: () => void,
    private readonly onGivenUp: (reason: string) => void,
  ) {
    super({ trouble: '', hasLapsed: false });
    this.stop = phone.lifecycle.subscribe(() => {
      if (phone.lifecycle.value === 'resumed') this.wake();
    });
    void this.watch();
  }

  override dispose(): void {
    this.stop();
    super.dispose();
  }

  private async watch(): Promise<void> {
    for (;;) {
      await Promise.race([
        wait(this.state.hasLapsed ? everyWhenLapsed : every),
        new Promise<void>((resolve) => {
          this.wake = resolve;
        }),
      ]);
      if (this.disposed) return;
      const answer = await askForPayment(this.orderNumber);
      if (this.disposed) return;
      if (answer === 'paid') return this.onPaid();
      if (answer !== 'open' && answer.isFinal) return this.onGivenUp(answer.trouble);
      this.set({ trouble: answer === 'open' ? '' : answer.trouble, hasLapsed: phone.now() - this.begun > open });
    }
  }
}
