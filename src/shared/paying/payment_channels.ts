import { CatalogCache } from '@/core/globals/catalog_cache';
import type { OrderPayment } from '@/domain/models/order';
import { parseInteger } from '@/domain/parse';

export type PaymentKind = 'pay' | 'vip';

/** `arg1` names the sums in fen, as a range "100-200" or one by one "100,200,". */
function accepts(arg1: string, money: number): boolean {
  if (arg1.includes(',')) return arg1.split(',').some((part) => parseInteger(part) === money);
  const [least, most] = arg1.split('-').map(parseInteger);
  return least != null && most != null && least <= money && money <= most;
}

/** The channels through which this sum can be paid for a top-up or a plan, in the service's order. */
export const getPayment = (money: number, kind: PaymentKind): OrderPayment[] =>
  CatalogCache.orderPaymentList
    .filter(({ arg1, arg3, enable }) => enable && arg3 === kind && accepts(arg1, money))
    // Channels for single sums always open their page in the browser.
    .map((channel) => (channel.arg1.includes(',') ? { ...channel, arg4: '' } : channel));

export const isNxWallet = ({ name }: OrderPayment): boolean => name.includes('nxpay');

const kinds = ['微信', '支付宝', '银联', 'USDT', '数字人民币'];

/** One thing to choose: a single channel, or all of one well-known kind, to be tried one after the other. */
export interface PaymentChoice {
  label: string;
  channels: OrderPayment[];
}

const belongsTo = (kind: string) => (channel: OrderPayment) => channel.name.toUpperCase().includes(kind);

/** Preferred channels first, then the known kinds in the order in which they appear, then the rest. */
export function paymentChoices(channels: readonly OrderPayment[]): PaymentChoice[] {
  const labels: string[] = [];
  for (const { name } of channels) {
    const label = kinds.find((kind) => name.includes(kind) && !labels.includes(kind));
    if (label) labels.push(label);
  }
  const single = channels
    .filter((channel) => !labels.some((label) => belongsTo(label)(channel)))
    .map((channel) => ({ label: channel.name, channels: [channel] }));
  const isPreferred = ({ label }: PaymentChoice) => label.includes('优先');
  return [
    ...single.filter(isPreferred),
    ...labels.map((label) => ({ label, channels: channels.filter(belongsTo(label)) })),
    ...single.filter((choice) => !isPreferred(choice)),
  ];
}
