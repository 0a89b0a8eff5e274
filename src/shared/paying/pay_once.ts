import { UserSessionService } from '@/core/services/user_session_service';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import type { Ended } from '../once/endings';
import { doOnce } from '../once/once';
import type { Thing } from '../once/things';

interface Waiting {
  /** Stands over everything while it runs; false where the button that was tapped says it. */
  loading?: string | false;
  /** It was paid after all, when the person had been told that this takes longer. They hear of it in any case. */
  onPaidLater?: () => void;
}

export type Payment = Exclude<Ended, { state: 'unclear' }>;

/** Moves money once. Undefined for a second tap, and where nobody knows yet: the person has been told so. */
export async function payOnce(
  thing: Thing,
  { loading = '支付中...', onPaidLater }: Waiting = {},
): Promise<Payment | undefined> {
  const payment = await (loading === false ? doOnce(thing) : runWithLoading(loading, () => doOnce(thing)));
  // There may be less in the wallet than this phone knew.
  if (payment?.state === 'refused') void UserSessionService.refreshUserInfo().catch(() => {});
  if (payment?.state !== 'unclear') return payment;
  KxDialog.alert(payment.reason, { until: payment.end });
  void payment.end?.then(({ state }) => state === 'done' && onPaidLater?.());
  return undefined;
}
