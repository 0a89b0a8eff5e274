import type { Account } from '../people/account';
import type { Dramas } from './dramas';
import type { Posts } from './posts';

const REVIEW_TIME = 30_000;

/** What somebody wrote appears after a while, or as soon as a test decides about it. Nobody hears of it before. */
export class Reviews {
  constructor(
    private readonly posts: Posts,
    private readonly dramas: Dramas,
  ) {}

  soon(author: Account): void {
    const now = Date.now();
    setTimeout(() => this.settle(author, 1, now), REVIEW_TIME).unref();
  }

  /** What was written later waits for a time of its own. */
  settle(author: Account, verdict: 1 | 2, until = Number.POSITIVE_INFINITY): void {
    this.posts.review(author, verdict, until);
    this.dramas.review(author, verdict, until);
  }

  /** What still waits after a restart. */
  resume(): void {
    for (const author of new Set([...this.posts.waiting(), ...this.dramas.waiting()])) this.soon(author);
  }
}
