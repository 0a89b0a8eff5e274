import { Refusal } from '../call';

/** What an entry belongs to; the numbers are the ones that clients filter by. */
export const EntryType = { referral: 1, work: 2, topUp: 3, transfer: 4, withdrawal: 5, spending: 6 } as const;
export type EntryType = (typeof EntryType)[keyof typeof EntryType];

export interface Entry {
  id: number;
  time: number;
  type: EntryType;
  /** In fen, below zero when money leaves. */
  money: number;
  description: string;
  from_id: number;
}

/** Topped-up money can be withdrawn once enough of it has been used; this is one top-up's account of that. */
export interface Audit {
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
    this.note(EntryType.topUp, money, description, 0, time);
  }

  /** Money that may be withdrawn at once: earnings, returns, refunds. */
  earn(type: EntryType, money: number, description: string, fromId = 0, time = Date.now()): void {
    this.withdrawable += money;
    this.note(type, money, description, fromId, time);
  }

  /** Takes locked money first, and counts as use of it. */
  spend(money: number, description: string, type: EntryType = EntryType.spending, time = Date.now()): void {
    if (!Number.isSafeInteger(money) || money < 0) throw new Refusal(-1, '金额有误');
    if (money > this.balance) throw new Refusal(-4, '余额不足，请先充值');
    let rest = money;
    for (const audit of this.audits) {
      const part = Math.min(audit.locked, rest);
      audit.locked -= part;
      rest -= part;
    }
    this.withdrawable -= rest;
    this.countUse(money, time);
    if (money > 0) this.note(type, -money, description, 0, time);
  }

  withdraw(money: number, description: string): void {
    if (money > this.withdrawable) throw new Refusal(-4, '可提现余额不足');
    this.withdrawable -= money;
    this.note(EntryType.withdrawal, -money, description, 0, Date.now());
  }

  private countUse(money: number, time: number): void {
    let rest = money;
    for (const audit of this.audits) {
      if (audit.status !== 'pending' || rest === 0) continue;
      const part = Math.min(audit.audit_amount - audit.audited_amount, rest);
      audit.audited_amount += part;
      rest -= part;
      if (audit.audited_amount < audit.audit_amount) continue;
      audit.status = 'completed';
      audit.complete_time = time;
      this.withdrawable += audit.locked;
      audit.locked = 0;
    }
  }

  private note(type: EntryType, money: number, description: string, fromId: number, time: number): void {
    this.entries.push({ id: this.nextId(), time, type, money, description, from_id: fromId });
  }
}
