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
    setTimeout(() => this.settle(author, 1), REVIEW_TIME).unref();
  }

  settle(author: Account, verdict: 1 | 2): void {
    this.posts.review(author, verdict);
    this.dramas.review(author, verdict);
  }

  /** What still waits after a restart. */
  resume(): void {
    for (const author of new Set([...this.posts.waiting(), ...this.dramas.waiting()])) this.soon(author);
  }
}
