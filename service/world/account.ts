/*
 * Holds the state of one user in memory: plain fields, a ledger of money and several collections
 * of marks. The marks rely on a Map keeping the order of insertion.
 */
import { Ledger } from './ledger';

/** Someone's marks by key, in the order in which they were made. */
export class Marks<K> {
  private readonly times = new Map<K, number>();

  has(key: K): boolean {
    return this.times.has(key);
  }
  add(key: K, time = Date.now()): boolean {
    // Deleting first moves a repeated key to the end; setting alone would leave it in its old
    // place. The result also tells whether the key was new.
    const isNew = !this.times.delete(key);
    this.times.set(key, time);
    return isNew;
  }
  remove(key: K): boolean {
    return this.times.delete(key);
  }
  clear(): void {
    this.times.clear();
  }
  get size(): number {
    return this.times.size;
  }
  time(key: K): number {
    return this.times.get(key) ?? 0;
  }
  newestFirst(): K[] {
    // Goes by the order of adding, not by `time`: a key added last with an old time still comes
    // first.
    return [...this.times.keys()].reverse();
  }
}

export interface ProfileReview {
  field: 'username' | 'avatar';
  value: string;
  status: 0 | 1 | 2;
}

export class Account {
  phone = '';
  password = '';
  token = '';
  username: string;
  payment = '';
  vip_time = 0;
  vip_level = 0;
  first_pay = false;
  banned = false;
  /** The one device that may use this account. */
  device_id = '';
  qrSignature = '';
  lastSeen = 0;

  readonly ledger: Ledger;
  readonly likes = new Marks<string>();
  readonly favorites = new Marks<string>();
  readonly follows = new Marks<number>();
  readonly purchases = new Marks<string>();
  readonly history = new Marks<string>();

  constructor(
    readonly id: number,
    readonly guid: string,
    readonly register_time: number,
    nextId: () => number,
  ) {
    this.username = `云友${id}`;
    this.ledger = new Ledger(nextId);
  }

  isVip(now: number): boolean {
    // At the very moment of `vip_time` the membership is already over.
    return this.vip_level > 0 && this.vip_time > now;
  }
}
