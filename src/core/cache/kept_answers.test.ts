/*
 * Runs `KeptAnswers` in a small world of plain fields: a clock, a scope and a queue of answers. A
 * test ages an answer or switches the account by assigning to a field, and the value it gets back
 * tells which request brought it.
 */
import { expect, it, vi } from 'vitest';
import { KeptAnswers } from './kept_answers';

function setup() {
  const world = { now: 1_000_000, scope: 'a', answers: ['first', 'second', 'third'] };
  // Each call takes the next answer from the front; an empty queue makes the request fail.
  const load = vi.fn(async (_board: string) => {
    const answer = world.answers.shift();
    if (!answer) throw new Error('refused');
    return answer;
  });
  const kept = new KeptAnswers({ load, usableFor: () => 300_000, scope: () => world.scope, now: () => world.now });
  return { world, load, kept };
}

it('keeps an answer for its time, with its age', async () => {
  const { world, kept } = setup();
  expect(kept.read('like')).toBeUndefined();
  await kept.refresh('like');
  const start = world.now;
  const read = (after: number) => {
    world.now = start + after;
    return kept.read('like');
  };
  // The limit is exclusive: 299 999 still serves, 300 000 does not. The last read turns the clock
  // back to age 1 and finds nothing, because the read before it deleted the answer.
  expect([read(0), read(299_999), read(300_000), read(1)]).toEqual([
    { value: 'first', age: 0 },
    { value: 'first', age: 299_999 },
    undefined,
    undefined,
  ]);
});

it('shares the request of one answer', async () => {
  const { kept, load } = setup();
  const [one, same] = await Promise.all([kept.refresh('like'), kept.get('like'), kept.refresh('comment')]);
  expect(one).toBe(same);
  expect(load.mock.calls).toEqual([['like'], ['comment']]);
});

it('never shows the answer of another account', async () => {
  const { kept, world } = setup();
  await kept.refresh('like');
  // Not awaited, so the request is still on its way when the scope changes; the sessions are
  // compared only once its answer arrives.
  const late = kept.refresh('comment');
  world.scope = 'b';
  expect(kept.read('like')).toBeUndefined();
  await expect(late).rejects.toThrow('Another account or server');
  expect(kept.read('comment')).toBeUndefined();
});

it('keeps the answer when a refresh fails, and can be asked again', async () => {
  const { kept, world } = setup();
  await kept.refresh('like');
  world.answers = [];
  await expect(kept.refresh('like')).rejects.toThrow('refused');
  expect(kept.read('like')?.value).toBe('first');
  world.answers = ['fourth'];
  expect(await kept.refresh('like')).toBe('fourth');
});
