/*
 * Drives the viewer's marks with a service whose answers the tests release by hand, so that a mark
 * can be looked at while its change is still on its way. The tests share one store, which is
 * emptied before each.
 */
import { beforeEach, expect, it } from 'vitest';
import { countWithMark, marks, viewerMarks } from './viewer_marks';

const liked = marks.likedVideo('1');
beforeEach(() => viewerMarks.clear());

/** A service that answers when the test lets it. */
function service() {
  const asked: { value: boolean; answer: (taken: boolean) => void }[] = [];
  const send = (value: boolean) => new Promise<boolean>((answer) => asked.push({ value, answer }));
  return { asked, send };
}

it('shows a change at once and takes it back when the service refuses', async () => {
  const { asked, send } = service();
  const done = viewerMarks.change(liked, true, send);
  expect(viewerMarks.get(liked)).toBe(true);
  asked[0]!.answer(false);
  expect(await done).toBe(false);
  // There was no mark before the change, so the refusal removes it instead of setting false.
  expect(viewerMarks.get(liked)).toBeUndefined();
  expect(await viewerMarks.change(liked, true, () => Promise.reject(new Error('no network')))).toBe(false);
  expect(viewerMarks.get(liked)).toBeUndefined();
});

it('sends one change at a time, and the last wish wins', async () => {
  const { asked, send } = service();
  const done = [true, false, true, false].map((value) => viewerMarks.change(liked, value, send));
  // The first change was sent at once; the other three only moved the mark, which now stands at
  // false, so false is sent next.
  asked[0]!.answer(true);
  await expect.poll(() => asked.length).toBe(2);
  expect(asked.map(({ value }) => value)).toEqual([true, false]);
  asked[1]!.answer(false);
  expect(await Promise.all(done)).toEqual([false, false, false, false]);
  // The refused false falls back to the true confirmed before it; all four callers share one
  // promise and get false.
  expect(viewerMarks.get(liked)).toBe(true);
});

it('does not take an answer from before a sign-out for what was changed after it', async () => {
  const { asked, send } = service();
  const done = viewerMarks.change(liked, true, send);
  viewerMarks.clear();
  const next = viewerMarks.change(liked, true, send);
  asked[0]!.answer(false);
  await done;
  // Clearing also forgot the running change, so the second was sent without waiting for the first.
  expect(asked).toHaveLength(2);
  asked[1]!.answer(true);
  expect(await next).toBe(true);
  expect(viewerMarks.get(liked)).toBe(true);
});

it('counts the viewer once', () => {
  expect([countWithMark(5, false, true), countWithMark(5, true, false), countWithMark(0, true, false)]).toEqual([
    6, 4, 0,
  ]);
});
