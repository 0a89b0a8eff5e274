import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { newPrice } from '../money/money';
import { coversNow, offerTopUp } from './offer_top_up';

interface Sale<Offer> {
  /** In fen. */
  sumOf: (offer: Offer) => number;
  /** As it is now; the known one when nobody tells. */
  latest: (known: Offer) => Promise<Offer>;
}

/**
 * Resolves with the offer to which somebody said yes. The paying call takes the price that holds then, and a membership
 * may begin or end while the question stands: whoever agreed to another price is asked again.
 */
export async function agreeOn<Offer>(
  offer: Offer,
  { sumOf, latest }: Sale<Offer>,
  ask: (offer: Offer) => Promise<boolean>,
): Promise<Offer | undefined> {
  for (let asked = offer; await ask(asked); ) {
    const now = await runWithLoading('支付中...', () => latest(asked));
    if (sumOf(now) === sumOf(asked)) return now;
    ToastService.show(newPrice);
    asked = now;
  }
  return undefined;
}

/** Resolves with the offer once the wallet covers it; whoever lacks the money may fill it first. */
export async function affordable<Offer>(offer: Offer, { sumOf, latest }: Sale<Offer>): Promise<Offer | undefined> {
  if (await coversNow(sumOf(offer))) return offer;
  if (!(await offerTopUp())) return undefined;
  const now = await runWithLoading('正在查询余额...', () => latest(offer));
  return (await coversNow(sumOf(now))) ? now : undefined;
}
