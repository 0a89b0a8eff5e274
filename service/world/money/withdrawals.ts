import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account } from '../people/account';

export interface Withdrawal {
  id: number;
  create_time: number;
  description: string;
  price: number;
  fee: number;
  toBank: boolean;
  /** Why it was refused; the money is back then. */
  refusal?: string;
}

const BANK_FEE = 0.05;
const NX_FEE = 0.015;
const HOUR = 3_600_000;

/** From ten in the morning until two at night, at UTC+8. */
function isOpenForNx(now: number): boolean {
  const time = new Date(now + 8 * HOUR);
  const minutes = time.getUTCHours() * 60 + time.getUTCMinutes();
  return minutes >= 600 || minutes <= 120;
}

function check({ phone, payment }: Account, money: number, toBank: boolean, now: number): void {
  if (toBank) {
    if (phone === '') throw new Refusal(Code.noPayee, '请先绑定手机号');
    if (payment === '') throw new Refusal(Code.noPayee, '请先设置提现账号');
    if (money < 35_000 || money > 1_000_000) throw new Refusal(Code.belowLimit, '单次提现金额须在350元到10000元之间');
    return;
  }
  if (!isOpenForNx(now)) throw new Refusal(Code.failed, '目前仅在10:00-02:00（GMT+8）可以提现');
  if (money % 20_000 !== 0) throw new Refusal(Code.failed, '申请提现金额必须是200的整数倍！');
  if (money < 20_000 || money > 500_000) throw new Refusal(Code.belowLimit, '单次申请提现金额须在200元到5000元之间');
}

export function withdraw(account: Account, money: number, toBank: boolean, now: number): void {
  check(account, money, toBank, now);
  const description = toBank ? '提现到银行卡' : '提现到NX钱包';
  account.ledger.withdraw(money, description, now);
  const fee = Math.round(money * (toBank ? BANK_FEE : NX_FEE));
  const id = 80_001 + account.withdrawals.length;
  account.withdrawals.push({ id, create_time: now, description, price: money, fee, toBank });
  if (!toBank) account.nxBalance += money - fee;
}

/** Gives the money of the newest withdrawal back, which may not have been paid out yet. */
export function refuseNewest(account: Account, reason: string, now = Date.now()): void {
  const newest = account.withdrawals.at(-1);
  if (!newest || newest.refusal !== undefined) throw new Error('there is no withdrawal to refuse');
  newest.refusal = reason;
  account.ledger.returnWithdrawn(newest.price, `提现退回：${reason}`, now);
  if (!newest.toBank) account.nxBalance -= newest.price - newest.fee;
}

/** A withdrawal moves on by itself: looked at after a minute, paid after three, done after five. */
export function withdrawalStatus({ refusal, create_time }: Withdrawal, now: number): number {
  if (refusal !== undefined) return 2;
  const age = now - create_time;
  return age < 60_000 ? 0 : age < 180_000 ? 1 : age < 300_000 ? 3 : 5;
}
