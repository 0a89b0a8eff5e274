import { SessionStore } from '@/core/globals/session_store';
import { UserAPI } from '@/core/services/api/api_user';
import { UserSessionService } from '@/core/services/user_session_service';
import { wait } from '@/core/utils/wait';
import { type ApiAnswer, noAnswer } from '@/domain/api_answer';
import { isObject } from '@/domain/parse';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { phone } from '@/platform/phone';
import { yuan } from '../money/money';
import { PaymentRecord } from './payment_record';

/** What became of a paying call. */
export type Payment<Data extends object> =
  /** The money has moved. The answer is missing when it was lost and the service told of the payment later. */
  | { state: 'paid'; answer?: ApiAnswer<Data> }
  /** The money is where it was. */
  | { state: 'refused'; code: number; reason: string }
  /** Nobody knows yet, or an earlier payment has just been found to stand. The next try asks before it sends anything. */
  | { state: 'unclear'; reason: string };

interface PayingCall<Data extends object> {
  /** What is paid for, such as `video 12`. Only one payment for it is under way at a time. */
  item: string;
  /** In fen, where the person chooses how much it is. */
  sum?: number;
  /** What else may differ from one payment for it to the next, such as the direction. */
  way?: string;
  /** Undefined when nothing was sent. */
  pay: () => Promise<ApiAnswer<Data> | undefined>;
  /**
   * Asked when the answer was lost: whether the money has moved. Undefined when that can't be told now. Where no
   * record says it, compare something with how it was before paying, such as the balance or the newest entry.
   */
  hasPaid: () => Promise<boolean | undefined>;
  /** Remembers a payment that the end of the client has interrupted. */
  record?: { recall: () => Promise<Question | undefined>; forget: () => Promise<void> };
  /** Stands over everything while it runs. */
  loading?: string;
  /** Codes other than 1 that mean success here. */
  accepted?: readonly number[];
  /** Why it was refused, where the service does not say. */
  refusal?: string;
}

const unclearReason = '网络中断，暂时无法确认是否成功。请稍后再试，届时会先核对，不会重复扣款';

type Question = Pick<PayingCall<object>, 'hasPaid' | 'sum' | 'way'>;

/** Payments of this person that ended without an answer, with the question that settles them. */
const open = new Map<string, Question>();
const running = new Set<string>();

/** Nobody looks at a spinner for longer. */
const patience = 10_000;

/** A request that timed out may still be on its way, so one "no" is not enough. */
async function settle({ hasPaid }: Question): Promise<boolean | undefined> {
  const tooLong = wait(patience).then(() => undefined);
  let last: boolean | undefined;
  for (const pause of [0, 800, 1600]) {
    await wait(pause);
    last = await Promise.race([hasPaid().catch(() => undefined), tooLong]);
    if (last) return true;
  }
  return last;
}

/**
 * Sends a paying call so that nothing is paid twice: not by a second tap, which answers undefined, and not after a
 * lost answer, since the service is then asked how things stand.
 */
export async function payOnce<Data extends object>(call: PayingCall<Data>): Promise<Payment<Data> | undefined> {
  const key = `${SessionStore.localData.user_guid} ${call.item}`;
  if (running.has(key)) return undefined;
  running.add(key);
  try {
    const payment = await runWithLoading(call.loading ?? '支付中...', () => attempt(key, call));
    // Also after a refusal: there may be less in the wallet than this phone knew.
    void UserSessionService.refreshUserInfo().catch(() => {});
    return payment;
  } finally {
    running.delete(key);
  }
}

async function attempt<Data extends object>(
  key: string,
  { sum, way, pay, hasPaid, record, accepted = [], refusal = '未知原因' }: PayingCall<Data>,
): Promise<Payment<Data>> {
  const earlier = open.get(key) ?? (await record?.recall());
  if (earlier) {
    const wasPaid = await settle(earlier);
    if (wasPaid === undefined) return { state: 'unclear', reason: unclearReason };
    open.delete(key);
    await record?.forget();
    if (wasPaid && (earlier.sum !== sum || earlier.way !== way)) {
      const what = earlier.sum === undefined ? '操作' : ` ¥${yuan(earlier.sum)} `;
      return { state: 'unclear', reason: `刚才的${what}已成功，这一笔没有提交` };
    }
    if (wasPaid) return { state: 'paid' };
  }
  const answer = await pay();
  if (!answer) return { state: 'refused', code: noAnswer, reason: '网络异常，未扣款，请重试' };
  if (answer.code !== noAnswer) await record?.forget();
  if (answer.code === 1 || accepted.includes(answer.code)) return { state: 'paid', answer };
  if (answer.code !== noAnswer) return { state: 'refused', code: answer.code, reason: answer.error || refusal };
  const question = { sum, way, hasPaid };
  const isPaid = await settle(question);
  if (isPaid) {
    await record?.forget();
    return { state: 'paid' };
  }
  // A slow service may take the money even now, so the next try asks first in either case.
  open.set(key, question);
  return isPaid === false
    ? { state: 'refused', code: noAnswer, reason: '网络异常，暂未扣款，请重试' }
    : { state: 'unclear', reason: unclearReason };
}

/** A mark: the id of the newest row that stands under `name`. */
export function newestIn({ code, data }: ApiAnswer<Record<string, unknown>>, name: string): number | undefined {
  if (code !== 1) return undefined;
  const [first] = Array.isArray(data?.[name]) ? data[name] : [];
  return isObject(first) ? Number(first.id) : 0;
}

export interface MarkedPayment<Data extends object> extends Omit<PayingCall<Data>, 'hasPaid' | 'record'> {
  /**
   * A number of the service's that rises with such a payment, like the id of the newest entry; undefined when it
   * can't be told.
   */
  mark: () => Promise<number | undefined>;
  /** What it reaches by the payment, where other things raise it a little too. */
  goal?: (before: number) => number;
}

/** For payments that no question names: after a lost answer, a mark that has risen says that the money has moved. */
export function payByMark<Data extends object>({
  mark,
  goal = (before) => before + 1,
  pay,
  ...call
}: MarkedPayment<Data>): Promise<Payment<Data> | undefined> {
  const { item, sum, way } = call;
  const record = new PaymentRecord(item);
  const hasReached = async (least: number) => {
    const now = await mark();
    return now === undefined ? undefined : now >= least;
  };
  let least = 0;
  return payOnce<Data>({
    ...call,
    record: {
      async recall() {
        const kept = await record.read();
        return kept && { sum: kept.sum, way: kept.way, hasPaid: () => hasReached(kept.least) };
      },
      forget: () => record.forget(),
    },
    async pay() {
      const before = await mark();
      if (before === undefined) return undefined;
      least = goal(before);
      await record.write({ least, sum, way });
      return pay();
    },
    hasPaid: () => hasReached(least),
  });
}

/** Until when the person is a member, or was. */
async function membershipEnd(): Promise<number | undefined> {
  const { code, data } = await UserAPI.getInfo();
  return code === 1 && isObject(data?.user) ? Number(data.user.vip_time) : undefined;
}

const day = 86_400_000;

/** For what brings at least so many days of membership. Fewer may come in between, as with a first top-up. */
export const payForMembership = <Data extends object>(
  days: number,
  call: Omit<MarkedPayment<Data>, 'mark' | 'goal'>,
): Promise<Payment<Data> | undefined> =>
  payByMark({
    ...call,
    mark: membershipEnd,
    // The days begin now for whoever is no member.
    goal: (before) => Math.max(before, phone.now()) + (Math.max(days, 1) - 0.5) * day,
  });
