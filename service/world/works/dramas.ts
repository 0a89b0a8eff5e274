/*
 * Keeps the dramas with their comments, remembers what each account bought, and sells locked
 * episodes. A purchase goes from isOpen through offer to buy: offer works out the price and the
 * episodes still shut, buy checks it once more, moves the money through two ledgers and marks the
 * buyer's shelf, which isOpen reads the next time. Shelves are keyed by the Account object, so a
 * person must be the same object throughout. Reviews of comments pass through here as well and
 * send the drama's author a message.
 */
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import { EntryType } from '../money/ledger';
import { shareOf } from '../money/sales';
import type { Account } from '../people/account';
import { Marks } from '../people/marks';
import { type Messages, MessageType } from '../people/messages';
import { Comments } from './comments';
import { priceFor } from './video';

/** How locked episodes are sold. */
export const PayMode = { episode: 1, whole: 2 } as const;

export interface Named {
  id: number;
  name: string;
}

export interface Episode {
  id: number;
  episode_no: number;
  hash: string;
  duration: number;
  /**
   * 0 opens the episode to everybody, whatever the drama's pay_mode is.
   */
  price: number;
  title: string;
  image: string;
}

export interface Drama {
  id: number;
  hash: string;
  title: string;
  cover: string;
  cover_h: string;
  intro: string;
  pay_mode: 1 | 2;
  type: Named;
  tags: Named[];
  actors: string[];
  badges: string[];
  author: Account;
  publish_time: number;
  last_episode_time: number;
  play_count: number;
  total_episodes: number;
  finished: boolean;
  /**
   * Charged only when pay_mode is 2; otherwise the price of the single episode counts.
   */
  whole_price: number;
  likes: number;
  favorites: number;
  episodes: Episode[];
  /** Told as the service used to tell it: only what was bought, the first episode free. */
  oldShape: boolean;
  comments: Comments;
}

interface DramaModule extends Named {
  /** 1 to 3 give the rows of a channel their look. */
  module_type: number;
  dramas: Drama[];
}

export interface DramaChannel extends Named {
  is_system_default: boolean;
  modules: DramaModule[];
}

/** One account's doings with dramas. */
export class DramaShelf {
  readonly likes = new Marks<number>();
  readonly favorites = new Marks<number>();
  readonly history = new Marks<number>();
  readonly lastEpisode = new Map<number, Episode>();
  readonly paid = new Marks<number>();
  /**
   * Ids of episodes bought singly. No drama is stored with them, so an episode's id must be unique
   * across dramas.
   */
  readonly episodes = new Set<number>();
  readonly wholes = new Set<number>();
}

export class Dramas {
  readonly channels: DramaChannel[] = [];
  readonly tags: Named[] = [];
  /** The rankings by their names, as they were computed last. */
  readonly boards = new Map<string, { since: number; places: { drama: Drama; score: number }[] }>();
  private readonly byId = new Map<number, Drama>();
  private readonly shelves = new Map<Account, DramaShelf>();

  constructor(private readonly messages: Messages) {}

  /**
   * Stores a shallow copy with comments of its own, so later changes belong on the returned drama,
   * not on the argument. An id that is already there replaces the earlier drama.
   */
  add(drama: Omit<Drama, 'comments'>): Drama {
    const added = { ...drama, comments: new Comments() };
    this.byId.set(added.id, added);
    return added;
  }

  all(): Drama[] {
    return [...this.byId.values()];
  }

  of(author: Account): Drama[] {
    return this.all().filter((each) => each.author === author);
  }

  get(id: number): Drama {
    const drama = this.byId.get(id);
    if (!drama) throw new Refusal(Code.refused, '该短剧不存在或已下架');
    return drama;
  }

  waiting(): Account[] {
    return this.all().flatMap((each) => each.comments.waiting());
  }

  review(author: Account, verdict: 1 | 2, until: number): void {
    for (const { comments, title, author: to } of this.all()) {
      for (const { content } of comments.review(author, verdict, until)) {
        const text = `${author.username}评论了你的短剧《${title}》：${content}`;
        this.messages.send(to, MessageType.system, { from: author, text });
      }
    }
  }

  shelf(account: Account): DramaShelf {
    let shelf = this.shelves.get(account);
    if (!shelf) {
      shelf = new DramaShelf();
      this.shelves.set(account, shelf);
    }
    return shelf;
  }

  isOpen(drama: Drama, episode: Episode, viewer: Account): boolean {
    if (episode.price === 0 || drama.author === viewer) return true;
    const shelf = this.shelf(viewer);
    // Asked whatever pay_mode says now, so a drama bought whole stays open if its mode changes.
    return shelf.wholes.has(drama.id) || shelf.episodes.has(episode.id);
  }

  /** What a purchase from this episode on covers, and its price for this viewer. */
  offer(drama: Drama, episode: Episode, viewer: Account) {
    const isWhole = drama.pay_mode === PayMode.whole;
    const price = isWhole ? drama.whole_price : episode.price;
    const covered = isWhole ? drama.episodes : [episode];
    // With ten episodes, two of them at price 0, a drama sold whole gives unlocks 8 to a viewer
    // who has bought nothing. A member sees you_price 80 for a price of 100.
    return {
      price,
      you_price: priceFor(viewer, price),
      unlocks: covered.filter((each) => !this.isOpen(drama, each, viewer)).length,
    };
  }

  /** The price that the buyer saw must still hold. Answers what was sold, and what the author gets of it. */
  buy(drama: Drama, episode: Episode, buyer: Account, seenPrice: number, now: number) {
    // The refusals here come before the first ledger call, so a refused purchase moves no money
    // and unlocks nothing.
    if (this.isOpen(drama, episode, buyer)) throw new Refusal(Code.refused, '您已解锁该内容');
    const { you_price } = this.offer(drama, episode, buyer);
    // A member who saw 80 and whose membership has run out since gets 100 here, and the sale stops
    // instead of charging more.
    if (you_price !== seenPrice) throw new Refusal(Code.refused, '价格已变动，请确认后重新购买');
    if (you_price > buyer.ledger.balance) throw new Refusal(Code.refused, '余额不足，请先充值');
    const isWhole = drama.pay_mode === PayMode.whole;
    const name = isWhole ? `短剧《${drama.title}》全集` : `短剧《${drama.title}》第${episode.episode_no}集`;
    buyer.ledger.spend(you_price, `购买${name}`, now);
    // Worked out from the price after a member's discount, not from the full one.
    const share = shareOf(you_price);
    drama.author.ledger.earn(EntryType.earnings, share, `收益：${name}`, now);
    const shelf = this.shelf(buyer);
    if (isWhole) shelf.wholes.add(drama.id);
    else shelf.episodes.add(episode.id);
    shelf.paid.add(drama.id, now);
    return { name, share };
  }
}
