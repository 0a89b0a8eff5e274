/*
 * Records sales of videos and splits each price between the buyer's payment and the author's
 * income. A sale from the balance charges the buyer first and then goes through the same recording
 * step that other payments can call directly. That step keeps the author's ledger, the video's
 * counters and the list of sales in line.
 */
import type { Account } from '../people/account';
import { priceFor, type Video } from '../works/video';
import { EntryType } from './ledger';

export interface Sale {
  id: number;
  buyer: Account;
  video: Video;
  price: number;
  /** What of it is the author's. */
  share: number;
  time: number;
}

/**
 * Rounds down to a whole unit: a price of 99 gives 69, not 69.3.
 */
export const shareOf = (price: number) => Math.floor((price * 70) / 100);

export class Sales {
  private readonly all: Sale[] = [];

  constructor(private readonly nextId: () => number) {}

  /** Answers what the author gets of it. */
  sell(buyer: Account, video: Video, time: number): number {
    const price = priceFor(buyer, video.price, time);
    // Comes before the recording, so if the spend throws, nobody earns and no sale is listed.
    buyer.ledger.spend(price, `购买视频：${video.title}`, time);
    return this.record(buyer, video, price, time);
  }

  /** What follows from a payment, wherever the money came from. */
  record(buyer: Account, video: Video, price: number, time: number): number {
    buyer.purchases.add(video.hash, time);
    const share = shareOf(price);
    video.author.ledger.earn(EntryType.earnings, share, `视频收益：${video.title}`, time);
    video.buy_count += 1;
    video.all_paid += share;
    this.all.push({ id: this.nextId(), buyer, video, price, share, time });
    return share;
  }

  boughtBy(buyer: Account): Sale[] {
    return this.all.filter((each) => each.buyer === buyer).reverse();
  }

  soldBy(author: Account): Sale[] {
    return this.all.filter((each) => each.video.author === author).reverse();
  }
}
