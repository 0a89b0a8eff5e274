import { Code } from '../../codes';
import { Refusal } from '../../refusal';

/** What an entry belongs to; clients filter by these numbers. */
export const EntryType = {
  referral: 1,
  earnings: 2,
  toGame: 3,
  fromGame: 4,
  allFromGames: 5,
  topUp: 6,
  spending: 7,
  withdrawal: 8,
} as const;
export type EntryType = (typeof EntryType)[keyof typeof EntryType];

export interface Entry {
  id: number;
  time: number;
  type: EntryType;
  /** In fen, below zero when money leaves. */
  money: number;
  description: string;
}

/** Topped-up money can be withdrawn once half of it has been used; this is one top-up's account of that. */
interface Audit {
  id: number;
  income_amount: number;
  audit_amount: number;
  audited_amount: number;
  status: 'pending' | 'completed';
  create_time: number;
  complete_time: number | null;
  /** What is left of the top-up and still locked. */
  locked: number;
}

/** How often money has moved, in all ledgers: whoever keeps them sees from it that there is something new. */
export const moves = { count: 0 };

const TURNOVER_SHARE = 0.5;

/** One account's money. Every screen reads from here, so balance, histories and unlocks cannot disagree. */
export class Ledger {
  readonly entries: Entry[] = [];
  readonly audits: Audit[] = [];
  withdrawable = 0;

  constructor(private readonly nextId: () => number) {}

  get locked(): number {
    return this.audits.reduce((sum, each) => sum + each.locked, 0);
  }

  get balance(): number {
    return this.withdrawable + this.locked;
  }

  topUp(money: number, description: string, time = Date.now()): void {
    this.audits.push({
      id: this.nextId(),
      income_amount: money,
      audit_amount: Math.ceil(money * TURNOVER_SHARE),
      audited_amount: 0,
      status: 'pending',
      create_time: time,
      complete_time: null,
      locked: money,
    });
    this.note(EntryType.topUp, money, description, time);
  }

  /** Money that may be withdrawn at once. */
  earn(type: EntryType, money: number, description: string, time = Date.now()): void {
    this.withdrawable += money;
    this.note(type, money, description, time);
  }

  /** Takes locked money first, and counts as use of it. */
  spend(money: number, description: string, time = Date.now()): void {
    this.take(money);
    this.countUse(money, time);
    if (money > 0) this.note(EntryType.spending, -money, description, time);
  }

  withdraw(money: number, description: string, time = Date.now()): void {
    if (money > this.withdrawable) throw new Refusal(Code.noMoney, '可提现余额不足');
    this.withdrawable -= money;
    this.note(EntryType.withdrawal, -money, description, time);
  }

  /** A withdrawal that was refused comes back whole. */
  returnWithdrawn(money: number, description: string, time = Date.now()): void {
    this.withdrawable += money;
    this.note(EntryType.withdrawal, money, description, time);
  }

  /** Money on its way to a game stays locked as far as it was; gives how much that is. */
  lend(money: number, description: string): number {
    const locked = this.take(money);
    this.note(EntryType.toGame, -money, description);
    return locked;
  }

  takeBack(type: EntryType, money: number, locked: number, description: string): void {
    const pending = this.audits.findLast((each) => each.status === 'pending');
    if (pending) pending.locked += locked;
    this.withdrawable += pending ? money - locked : money;
    this.note(type, money, description);
  }

  private take(money: number): number {
    if (!Number.isSafeInteger(money) || money < 0) throw new Refusal(Code.wrongParameter, '金额有误');
    if (money > this.balance) throw new Refusal(Code.noMoney, '余额不足，请先充值');
    let rest = money;
    for (const audit of this.audits) {
      const part = Math.min(audit.locked, rest);
      audit.locked -= part;
      rest -= part;
    }
    this.withdrawable -= rest;
    return money - rest;
  }

  private countUse(money: number, time: number): void {
    let rest = money;
    for (const audit of this.audits) {
      if (audit.status !== 'pending') continue;
      const part = Math.min(audit.audit_amount - audit.audited_amount, rest);
      audit.audited_amount += part;
      rest -= part;
      if (audit.audited_amount < audit.audit_amount) return;
      audit.status = 'completed';
      audit.complete_time = time;
      this.withdrawable += audit.locked;
      audit.locked = 0;
    }
  }

  private note(type: EntryType, money: number, description: string, time = Date.now()): void {
    this.entries.push({ id: this.nextId(), time, type, money, description });
    moves.count += 1;
  }
}
