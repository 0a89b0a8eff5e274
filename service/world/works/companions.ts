/*
 * Keeps companions, the chats with them and the right to chat, all in memory. Callers look a
 * companion up through the checks on its owner, open a session for it and add messages one by one.
 * The right to chat is stored as two times per account, the start of the trial and the end of the
 * paid time; what a client is told gets worked out from them on each call. Saying something does
 * not check that right, so the caller asks for it first.
 */
import { randomUUID } from 'node:crypto';
import { grownUpsOnly, isGrownUp } from '../../../src/domain/grown_up';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Account } from '../people/account';
import { Marks } from '../people/marks';

export interface CompanionOption {
  id: number;
  type: 'gender' | 'age' | 'personality' | 'relationship' | 'role' | 'personality_tag';
  name: string;
  icon: string;
  sort_index: number;
  /**
   * Compared with nothing here; absent on options that are meant for everybody.
   */
  gender_filter?: string;
}

/** What a person fills in about a companion; all of them are texts. */
export const PROFILE_KEYS = [
  'avatar',
  'nickname',
  'gender',
  'age',
  'relationship',
  'personality',
  'appearance',
  'occupation',
  'preference',
  'story_background',
  'introduction',
  'personality_tags',
] as const;
export type Profile = Record<(typeof PROFILE_KEYS)[number], string>;

export interface Companion extends Profile {
  id: number;
  /**
   * Undefined for the public ones. The lookups below rest on this field to tell public from
   * private.
   */
  owner: Account | undefined;
  detail_images: string[];
  options: CompanionOption[];
  collected: number;
  time: number;
}

export interface ChatMessage {
  id: number;
  role: 'user' | 'assistant';
  content: string;
  time: number;
}

export interface ChatSession {
  id: string;
  owner: Account;
  companion: Companion;
  messages: ChatMessage[];
}

interface ChatPlan {
  id: number;
  name: string;
  description: string;
  price: number;
  days: number;
  status: number;
  show_index: number;
}

/**
 * Prices are in the ledger's hundredths of a yuan: 3000 is 30 yuan. The time bought follows days,
 * so the description has to name the same number.
 */
export const CHAT_PLANS: readonly ChatPlan[] = [
  { id: 1, name: '月卡', description: '30天不限次聊天', price: 3000, days: 30, status: 1, show_index: 3 },
  { id: 2, name: '季卡', description: '90天不限次聊天', price: 7800, days: 90, status: 1, show_index: 2 },
];

const TRIAL_HOURS = 24;
const HOUR = 3_600_000;

/**
 * Both are times in milliseconds, and 0 means never.
 */
interface Access {
  trialStarted: number;
  paidUntil: number;
}

/** Companions are grown-ups, however the form was filled in. */
export function requireAdult(profile: Partial<Profile>): void {
  // All the texts go in along with the age, so that the other fields are judged too.
  // Companions.add does not call this; run it before a filled-in profile is stored.
  if (!isGrownUp(profile.age ?? '', Object.values(profile))) throw new Refusal(Code.failed, grownUpsOnly);
}

export class Companions {
  readonly options: CompanionOption[] = [];
  private readonly byId = new Map<number, Companion>();
  private readonly sessions = new Map<string, ChatSession>();
  private readonly accesses = new Map<Account, Access>();
  private readonly collections = new Map<Account, Marks<number>>();

  constructor(private readonly nextId: () => number) {}

  add(companion: Omit<Companion, 'id'> & { id?: number }): Companion {
    // The id stands after the spread, so an id passed as undefined still gets a number. One that
    // is already taken replaces the companion that had it.
    const added = { ...companion, id: companion.id ?? this.nextId() };
    this.byId.set(added.id, added);
    return added;
  }

  /** The public ones, newest first. */
  plaza(): Companion[] {
    return [...this.byId.values()].filter((each) => !each.owner).sort((a, b) => b.id - a.id);
  }

  of(owner: Account): Companion[] {
    // A Map keeps the order of adding, so reversing it puts the newest first.
    return [...this.byId.values()].filter((each) => each.owner === owner).reverse();
  }

  /** One that this person may see. */
  find(id: number, viewer: Account): Companion | undefined {
    const companion = this.byId.get(id);
    // Somebody else's private companion looks just like one that does not exist, and get refuses
    // both with the same words.
    return companion?.owner && companion.owner !== viewer ? undefined : companion;
  }

  get(id: number, viewer: Account): Companion {
    const companion = this.find(id, viewer);
    if (!companion) throw new Refusal(Code.failed, '角色不存在');
    return companion;
  }

  own(id: number, owner: Account): Companion {
    const companion = this.get(id, owner);
    // Only public companions get this far without belonging to the owner, as get has already
    // refused the private ones of others.
    if (companion.owner !== owner) throw new Refusal(Code.failed, '只能修改自己创建的角色');
    return companion;
  }

  remove(companion: Companion): void {
    this.byId.delete(companion.id);
    // Chats go with their companion, or they would still be listed with one that can no longer be
    // found. Deleting from a Map while walking through it is allowed.
    for (const [id, session] of this.sessions) if (session.companion === companion) this.sessions.delete(id);
  }

  collected(account: Account): Marks<number> {
    let marks = this.collections.get(account);
    if (!marks) {
      marks = new Marks();
      // Stored on first use, so that marks set on the returned object are there the next time.
      this.collections.set(account, marks);
    }
    return marks;
  }

  /** Newest first by their last message. */
  sessionsOf(owner: Account, companion?: Companion): ChatSession[] {
    return [...this.sessions.values()]
      .filter((each) => each.owner === owner && (!companion || each.companion === companion))
      .sort((a, b) => (b.messages.at(-1)?.time ?? 0) - (a.messages.at(-1)?.time ?? 0));
  }

  session(id: string, owner: Account, companion: Companion): ChatSession | undefined {
    const session = this.sessions.get(id);
    // Owner and companion must both match, so knowing a session's id does not open somebody else's
    // chat.
    return session?.owner === owner && session.companion === companion ? session : undefined;
  }

  openSession(id: string, owner: Account, companion: Companion): ChatSession {
    const known = this.session(id, owner, companion);
    if (known) return known;
    // An unknown id is not taken over: the new session gets its own, and the caller has to go on
    // with the id that comes back.
    const session = { id: randomUUID(), owner, companion, messages: [] };
    this.sessions.set(session.id, session);
    return session;
  }

  removeSession(session: ChatSession): void {
    this.sessions.delete(session.id);
  }

  say(session: ChatSession, role: ChatMessage['role'], content: string): void {
    session.messages.push({ id: this.nextId(), role, content, time: Date.now() });
  }

  /**
   * The later of the two ends counts, and access is over at that very millisecond. A trial begun
   * 23 hours ago leaves 3600 seconds. Paid time wins over a running trial in access_type, and
   * reads month_card for the 90-day plan as well.
   */
  access(account: Account, now: number) {
    const { trialStarted, paidUntil } = this.accesses.get(account) ?? { trialStarted: 0, paidUntil: 0 };
    const trialUntil = trialStarted === 0 ? 0 : trialStarted + TRIAL_HOURS * HOUR;
    const until = Math.max(trialUntil, paidUntil);
    const hasAccess = until > now;
    return {
      has_access: hasAccess,
      access_type: !hasAccess ? 'none' : paidUntil > now ? 'month_card' : 'free_trial',
      can_start_trial: trialStarted === 0 && !hasAccess,
      trial_started_at: trialStarted,
      free_trial_until: trialUntil,
      month_card_until: paidUntil,
      trial_hours: TRIAL_HOURS,
      expire_time: hasAccess ? until : 0,
      remaining_seconds: hasAccess ? Math.floor((until - now) / 1000) : 0,
    };
  }

  startTrial(account: Account, now: number): void {
    if (!this.access(account, now).can_start_trial) throw new Refusal(Code.failed, '免费体验已使用');
    // Clearing paidUntil loses nothing: a trial can start only without access, so any paid time
    // has run out.
    this.accesses.set(account, { trialStarted: now, paidUntil: 0 });
  }

  endTrial(account: Account, now: number): void {
    const access = this.accesses.get(account);
    // Moves the start back by the full length, so the trial ends exactly now. It must not become
    // 0, which would allow a second trial. Paid time stays as it is.
    if (access) access.trialStarted = now - TRIAL_HOURS * HOUR;
  }

  buyPlan(account: Account, planId: number, now: number): void {
    const plan = CHAT_PLANS.find((each) => each.id === planId);
    if (!plan) throw new Refusal(Code.wrongParameter, '套餐不存在');
    // Paying comes before the access is written, so a spend that throws leaves the old times in
    // place.
    account.ledger.spend(plan.price, `开通AI聊天${plan.name}`, now);
    const { trialStarted, paidUntil } = this.accesses.get(account) ?? { trialStarted: 0, paidUntil: 0 };
    // New days join on to paid time that is still running: 10 days left and a 30-day plan make 40.
    // After a lapse they count from now, and hours left of a trial are not added.
    this.accesses.set(account, { trialStarted, paidUntil: Math.max(now, paidUntil) + plan.days * 24 * HOUR });
  }
}
