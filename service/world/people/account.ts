import { createHash, randomUUID, scryptSync, timingSafeEqual } from 'node:crypto';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import { Ledger } from '../money/ledger';
import type { Withdrawal } from '../money/withdrawals';
import { Marks } from './marks';

const DAY = 86_400_000;

const digest = (text: string) => createHash('sha256').update(text).digest('hex').slice(0, 32);

/** A name or picture that somebody has to look at before others see it. */
export interface Review {
  value: string;
  /** 0 waits, 1 approved, 2 refused. */
  status: 0 | 1 | 2;
}

/** Money in a game platform's own wallet, and how much of it was locked when it left. */
interface GameWallet {
  money: number;
  locked: number;
}

export interface Rights {
  can_upload_paid_long: number;
  can_upload_paid_short: number;
  can_upload_free_long: number;
  can_upload_free_short: number;
  can_post: number;
}

/** Everyone is one of these: creators, the people behind comments, and whoever opens the client. */
export class Account {
  phone = '';
  payment = '';
  signature = '';
  province = '';
  /** When others last heard from this person. */
  lastWork = 0;
  agent = '';
  vip_time = 0;
  vip_level = 0;
  /** The first top-up brings extra days. */
  first_pay = true;
  banned = false;
  /** The one device that may use this account. */
  device_id = '';
  /** Names this account in the addresses of its own pages. */
  readonly pageKey = randomUUID();
  nxBalance = 20_000;
  recommend_level = 0;

  /** What others did before this service started counting. */
  readonly earlier = { fans: 0, likes: 0, follows: 0 };
  readonly reviews: { username?: Review; avatar?: Review } = {};
  /** The path of the last picture that was approved. */
  avatar = '';
  readonly published: { day: string; counts: Rights } = { day: '', counts: noRights() };
  readonly withdrawals: Withdrawal[] = [];
  /** Uploaded videos that wait to be published, by the name that the client knows. */
  readonly uploads = new Map<string, string>();
  /** Where each endless feed goes on. */
  readonly feedPositions = new Map<string, number>();
  readonly gameWallets = new Map<string, GameWallet>();
  readonly ledger: Ledger;
  readonly likes = new Marks<string>();
  readonly favorites = new Marks<string>();
  readonly follows = new Marks<number>();
  readonly fans = new Marks<number>();
  /** What was bought, and for how much. */
  readonly purchases = new Marks<string>();
  readonly history = new Marks<string>();
  readonly positions = new Map<string, number>();

  private passwordHash: Buffer | undefined;
  /** Behind the card that nobody has used yet. */
  private cardKey = '';
  private usedCard = { digest: '', device_id: '' };

  constructor(
    readonly id: number,
    public username: string,
    readonly register_time: number,
    nextId: () => number,
    /** Whoever knows it is this person: it never appears in anyone else's records. */
    readonly guid: string = randomUUID(),
  ) {
    this.ledger = new Ledger(nextId);
  }

  get token(): string {
    return digest(`token ${this.guid}`);
  }

  /** Others have seen something that this person made, said or did. */
  heard(time = Date.now()): void {
    this.lastWork = Math.max(this.lastWork, time);
  }

  follow(person: Account, isOn = true, time = Date.now()): void {
    if (isOn) {
      this.follows.add(person.id, time);
      person.fans.add(this.id, time);
    } else {
      this.follows.remove(person.id);
      person.fans.remove(this.id);
    }
  }

  isVip(now: number): boolean {
    return this.vip_level > 0 && this.vip_time > now;
  }

  addVip(level: number, days: number, now = Date.now()): void {
    this.vip_level = this.isVip(now) ? Math.max(this.vip_level, level) : level;
    this.vip_time = Math.max(now, this.vip_time) + days * DAY;
  }

  set password(text: string) {
    if (text.length < 6 || text.length > 20) throw new Refusal(Code.wrongPassword, '密码长度须为6到20位');
    this.passwordHash = this.hash(text);
  }

  hasPassword(text: string): boolean {
    return this.passwordHash !== undefined && timingSafeEqual(this.passwordHash, this.hash(text));
  }

  private hash(text: string): Buffer {
    return scryptSync(text, this.guid, 32, { N: 1024 });
  }

  /** The same card until somebody has used it, so that a picture of it stays good. */
  issueCard(): string {
    this.cardKey ||= randomUUID();
    return digest(`card ${this.cardKey}`);
  }

  /** A card signs in the first device that shows it, and from then on only that one. */
  acceptsCard(signature: string, deviceId: string): boolean {
    if (this.cardKey !== '' && signature === this.issueCard()) {
      this.usedCard = { digest: digest(signature), device_id: deviceId };
      this.cardKey = '';
    }
    return digest(signature) === this.usedCard.digest && deviceId === this.usedCard.device_id;
  }
}

export const noRights = (): Rights => ({
  can_upload_paid_long: 0,
  can_upload_paid_short: 0,
  can_upload_free_long: 0,
  can_upload_free_short: 0,
  can_post: 0,
});
