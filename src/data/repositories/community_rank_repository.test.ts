/*
 * Tests the cache of rank boards with a fetch, an account scope and a clock that `setup` passes to
 * the constructor. All three read the `world` object when they are called, so a test changes the
 * time, the account or the answer by assigning to it. The cases cover age, shared requests, a
 * change of account and failed answers.
 */
import { expect, it, vi } from 'vitest';
import type { ApiAnswer } from '@/domain/api_answer';
import { CommunityRankRepository } from './community_rank_repository';

vi.spyOn(console, 'warn').mockImplementation(() => {});

/**
 * The row with the id 'x' can't be read as a post and is skipped, so this answer yields posts 1
 * and 3.
 */
function setup(answer: Partial<ApiAnswer> = { code: 1, data: { list: [{ id: 1 }, { id: 'x' }, { id: 3 }] } }) {
  const world = { now: 1_000_000, scope: 'a', answer };
  const fetch = vi.fn(async () => world.answer as ApiAnswer<{ list: never[] }>);
  return {
    world,
    fetch,
    ranks: new CommunityRankRepository(
      fetch,
      () => world.scope,
      () => world.now,
    ),
  };
}

it('keeps a board for five minutes, fresh for the first thirty seconds', async () => {
  const { world, ranks } = setup();
  expect(ranks.read('like')).toBeNull();
  const posts = await ranks.refresh('like');
  expect(posts.map((post) => post.id)).toEqual([1, 3]);
  const start = world.now;
  const read = (after: number) => {
    world.now = start + after;
    return ranks.read('like');
  };
  // An age of exactly 300,000 is already too old, and that read deletes the board. Going back to
  // 10,000 therefore finds nothing.
  expect([read(10_000), read(100_000), read(300_000), read(10_000)]).toEqual([
    { isFresh: true, posts },
    { isFresh: false, posts },
    null,
    null,
  ]);
});

it('shares the request of a board', async () => {
  const { ranks, fetch } = setup();
  const [first, second] = await Promise.all([ranks.refresh('like'), ranks.refresh('like'), ranks.refresh('comment')]);
  expect(first).toBe(second);
  expect(fetch.mock.calls).toEqual([['like'], ['comment']]);
});

it('never shows the board of another account', async () => {
  const { ranks, world } = setup();
  await ranks.refresh('like');
  // The request starts for account a and is answered after the switch to b, so it must reject and
  // store nothing.
  const late = ranks.refresh('comment');
  world.scope = 'b';
  expect(ranks.read('like')).toBeNull();
  await expect(late).rejects.toThrow('Community rank session changed');
  expect(ranks.read('comment')).toBeNull();
});

it('keeps the board when a refresh fails, and can be asked again', async () => {
  const { ranks, world } = setup();
  const posts = await ranks.refresh('like');
  for (const answer of [{ code: -66 }, { code: 1, data: [] }]) {
    world.answer = answer;
    await expect(ranks.refresh('like')).rejects.toThrow('Invalid community rank response');
  }
  expect(ranks.read('like')?.posts).toBe(posts);
  world.answer = { code: 1, data: { list: [] } };
  // An empty list is a valid board, unlike an answer without a list.
  expect(await ranks.refresh('like')).toEqual([]);
});
