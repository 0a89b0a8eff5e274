import { createHmac, randomUUID } from 'node:crypto';
import { Code } from '../codes';
import { avatarOf } from '../content';
import type { Delivery } from '../delivery';
import { Refusal } from '../refusal';
import type { ServiceSettings } from '../settings';
import type { Files } from './files';
import { Gifts } from './money/gifts';
import { Orders } from './money/orders';
import { Sales } from './money/sales';
import { Account } from './people/account';
import type { Device } from './people/device';
import { Messages } from './people/messages';
import { PhoneCodes } from './people/phone_codes';
import { Referrals } from './people/referrals';
import { Rights } from './people/rights';
import { Tickets } from './people/tickets';
import { seedWorld, welcome } from './seeds/seed_world';
import { Channels } from './works/channels';
import { Companions } from './works/companions';
import { Dramas } from './works/dramas';
import { Posts } from './works/posts';
import { Reviews } from './works/reviews';
import { Studio } from './works/studio';
import { Videos } from './works/videos';

const REVIEW_TIME = 60_000;
const PEOPLE_START = 610_000;

/** Everything that the service remembers. A reset makes a new one from the same seeds. */
export class World {
  /** By guid, which is how a device says who it is. */
  readonly accounts = new Map<string, Account>();
  private readonly people = new Map<number, Account>();
  private lastId = 500_000;
  readonly nextId = (): number => ++this.lastId;

  readonly codes: PhoneCodes;
  readonly orders = new Orders(this.nextId, (...paid) => this.referrals.reward(...paid));
  readonly videos = new Videos(this.nextId);
  readonly messages = new Messages(this.nextId);
  readonly posts = new Posts(this.nextId, this.messages);
  readonly dramas = new Dramas(this.messages);
  readonly companions = new Companions(this.nextId);
  readonly sales = new Sales(this.nextId);
  readonly tickets = new Tickets(this.nextId);
  readonly referrals = new Referrals(this.people, this.orders, this.messages);
  readonly rights = new Rights();
  readonly gifts = new Gifts();
  readonly channels: Channels;
  /** The client's newest version, and the key that signs its package. */
  release: { version: string; signingKey: string };
  /** Game platforms that give no money back now, by their code, and why. */
  readonly outOfOrder = new Map<string, string>();
  /** How far the time of requests is from this machine's. */
  clockAhead = 0;
  /** Someone has shown a picture of their own, which a fresh world must not have. */
  hasOwnPictures = false;
  readonly studio: Studio;
  readonly reviews = new Reviews(this.posts, this.dramas);

  constructor(
    readonly settings: ServiceSettings,
    readonly files: Files,
    readonly delivery: Delivery,
    private readonly secret: string = randomUUID(),
  ) {
    this.studio = new Studio(delivery, this.videos, this.posts, this.messages);
    this.codes = new PhoneCodes(settings);
    this.release = { version: settings.publishedVersion, signingKey: settings.signingKey };
    seedWorld(this);
    this.channels = new Channels(this.videos);
    // What people add never has the number of a seed, also of one that comes later.
    this.lastId = Math.max(this.lastId, PEOPLE_START);
  }

  /** Takes up what was under way when the service ended. */
  resume(): void {
    this.posts.resume();
    this.reviews.resume();
    this.referrals.resume();
    this.studio.resume();
    this.tickets.resume();
    for (const person of this.people.values()) {
      if (person.avatar !== '') this.showAvatar(person.id, person.avatar);
      if (Object.values(person.reviews).some(({ status }) => status === 0)) this.reviewSoon(person);
    }
  }

  /** The guid of somebody who was there from the beginning. */
  guidOf(id: number): string {
    return createHmac('sha256', this.secret).update(String(id)).digest('hex').slice(0, 32);
  }

  /** The account behind a device's guid; a device that nobody knows gets a new one. */
  accountOf(device: Device): Account {
    if (device.user_guid.length < 8) throw new Refusal(Code.wrongParameter, '设备信息缺失');
    let account = this.accounts.get(device.user_guid);
    if (!account) {
      account = this.createAccount(device.user_guid);
      account.device_id = device.device_id;
      this.referrals.join(account, device);
    }
    if (account.banned) throw new Refusal(Code.banned, '账号因违规已被封禁');
    if (account.device_id !== device.device_id) throw new Refusal(Code.elsewhere, '账号已在其他设备登录');
    return account;
  }

  createAccount(guid?: string): Account {
    const id = this.nextId();
    const account = this.admit(new Account(id, `云友${id % 100_000}`, Date.now(), this.nextId, guid));
    welcome(this, account);
    return account;
  }

  admit(account: Account): Account {
    this.accounts.set(account.guid, account);
    this.people.set(account.id, account);
    return account;
  }

  accountOfPhone(phone: string): Account | undefined {
    return phone === '' ? undefined : [...this.people.values()].find((each) => each.phone === phone);
  }

  findPerson(id: number): Account | undefined {
    return this.people.get(id);
  }

  person(id: number): Account {
    const person = this.people.get(id);
    if (!person) throw new Refusal(Code.failed, '该用户不存在');
    return person;
  }

  /** People with published works, the most followed first. */
  creators(): Account[] {
    return [...this.people.values()]
      .filter((each) => this.videos.of(each).length > 0)
      .sort((a, b) => b.earlier.fans + b.fans.size - a.earlier.fans - a.fans.size);
  }

  /** A new name or picture shows after a while, or as soon as a test decides about it. */
  reviewSoon(account: Account): void {
    const asked = Object.values(account.reviews);
    setTimeout(() => this.settleReviews(account, 1, asked), REVIEW_TIME).unref();
  }

  settleReviews(account: Account, verdict: 1 | 2, asked = Object.values(account.reviews)): void {
    const { username, avatar } = account.reviews;
    for (const review of [username, avatar]) {
      if (review?.status !== 0 || !asked.includes(review)) continue;
      review.status = verdict;
      if (verdict !== 1) continue;
      if (review === username) account.username = review.value;
      else {
        account.avatar = review.value;
        this.showAvatar(account.id, review.value);
      }
    }
  }

  private showAvatar(id: number, path: string): void {
    const bytes = this.files.read(path);
    if (!bytes) return;
    this.hasOwnPictures = true;
    this.delivery.pictures.add(`${avatarOf(id)}.f1d`, bytes);
  }

  accountOfPage(key: string): Account | undefined {
    return [...this.people.values()].find((each) => each.pageKey === key);
  }
}
