import type { Account } from '../people/account';
import type { Comments } from './comments';

export const SHORT = -1;

export interface Video {
  id: number;
  hash: string;
  title: string;
  /** The cover's path; clients append the size. */
  image: string;
  /** In seconds. */
  duration: number;
  author: Account;
  tags: string[];
  /** -1 for a short one, else the long-video category. */
  category: number;
  add_time: number;
  price: number;
  preview_time: number;
  /** 1 published, 0 refused, -1 in review, -3 waits for transcoding, -4 transcoding, -5 failed. */
  check: number;
  played: number;
  likes: number;
  favorites: number;
  buy_count: number;
  all_paid: number;
  comments: Comments;
  /** Where the uploaded file lies; the seeds' films come with the service. */
  file?: string;
}

export const isShort = (video: Video) => video.category === SHORT;
export const isPublished = (video: Video) => video.check === 1;

/** Members pay less for single works. */
const MEMBER_SHARE = 0.8;
export const priceFor = (viewer: Account, price: number, now = Date.now()) =>
  viewer.isVip(now) ? Math.round(price * MEMBER_SHARE) : price;
