import { UserSessionService } from '@/core/services/user_session_service';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { doOnce, type Ended, type Wish } from '../once/once';

export interface PayingWish<Data extends object> extends Wish<Data> {
  /** Stands over everything while it runs. */
  loading?: string;
  /** It was paid after all, when the person had been told that this takes longer. They hear of it in any case. */
  onPaidLater?: () => void;
}

export type Payment<Data extends object = object> = Exclude<Ended<Data>, { state: 'unclear' }>;

/** Moves money once. Undefined for a second tap, and where nobody knows yet: the person has been told so. */
export async function payOnce<Data extends object>({
  loading = '支付中...',
  onPaidLater,
  ...wish
}: PayingWish<Data>): Promise<Payment<Data> | undefined> {
  const payment = await runWithLoading(loading, () => doOnce(wish));
  // Also after a refusal: there may be less in the wallet than this phone knew.
  void UserSessionService.refreshUserInfo().catch(() => {});
  if (payment?.state !== 'unclear') return payment;
  KxDialog.alert(payment.reason, { until: payment.end });
  void payment.end?.then(({ state }) => state === 'done' && onPaidLater?.());
  return undefined;
}
