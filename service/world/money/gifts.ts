/*
 * Turns a gift code into days of membership, and remembers in memory which account has used which
 * code.
 */
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account } from '../people/account';

const GIFTS: Record<string, { level: number; days: number }> = {
  YUNFAN2025: { level: 1, days: 7 },
  HELLOCLOUD: { level: 2, days: 30 },
};

/** Gift codes: each account can use each of them once. */
export class Gifts {
  private readonly used = new Set<string>();

  use(account: Account, key: string, now: number): number {
    // Codes match in any case, and the mark uses this form too, so `hellocloud` and `HELLOCLOUD`
    // count as one use.
    const name = key.toUpperCase();
    const gift = Object.hasOwn(GIFTS, name) ? GIFTS[name] : undefined;
    const mark = `${account.id} ${name}`;
    if (!gift || this.used.has(mark)) throw new Refusal(Code.wrongGift, '兑换码无效或已使用');
    this.used.add(mark);
    account.addVip(gift.level, gift.days, now);
    return gift.days;
  }
}
