/*
 * Tests the paged list against a loader whose answers are held back until a test gives them.
 * `manual` records each request with its cursor in the order of asking, so `asked[2]` is the third
 * request, whichever was answered first. A test calls the list, answers the requests in the order
 * it wants to provoke, and then reads the state. Each answer is awaited before that, since it
 * passes through several promises before the list shows it. Timers are faked only where a time
 * limit is what counts.
 */
import { describe, expect, it, vi } from 'vitest';
import { changes, type Matter } from '@/core/state/changes';
import { aMoment, type PageAnswer, PagedList } from './paged_list';
import { mostInVain } from './seek_news';

type Row = { id: number };
const rows = (...ids: number[]): Row[] => ids.map((id) => ({ id }));

/** A list whose answers the test gives by hand, in any order. */
function manual(shows?: readonly Matter[]) {
  const asked: { cursor: number | undefined; answer: (answer: PageAnswer<Row, number>) => Promise<void> }[] = [];
  const list = new PagedList<Row>({
    key: (row) => row.id,
    shows,
    load: (cursor) =>
      new Promise((resolve) => {
        asked.push({
          cursor,
          answer: async (answer) => {
            resolve(answer);
            // Waits for a turn of the event loop, not just one promise: by then the list has shown
            // the answer or asked for its next page.
            await new Promise(setImmediate);
          },
        });
      }),
  });
  return { list, asked, ids: () => list.state.items.map(({ id }) => id) };
}

describe('PagedList', () => {
  it('goes on from the cursor, skips rows that are listed already and ends at an empty page', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.loadMore();
    // Asks for nothing, since the call before it has already set `loading` to `more`.
    list.loadMore();
    expect(asked.map(({ cursor }) => cursor)).toEqual([undefined, 8]);
    await asked[1]!.answer({ items: rows(8, 7), next: 7 });
    expect(ids()).toEqual([9, 8, 7]);
    list.loadMore();
    await asked[2]!.answer({ items: [], next: 7 });
    expect(list.state).toMatchObject({ ended: true, loading: 'none' });
  });

  it('keeps its rows for a moment while others are asked for, and does not keep them when these fail', async () => {
    // `setImmediate` stays real, because `answer` waits for it and would hang otherwise.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.restart();
    expect([ids(), list.state.loading]).toEqual([[9, 8], 'refresh']);
    await asked[1]!.answer({ items: rows(3), next: 3 });
    expect(ids()).toEqual([3]);

    list.restart();
    // The answer is still out when the moment is over, so the old row gives way and `refresh`
    // turns into `first`. The restart before was answered in time, which cleared its timer.
    vi.advanceTimersByTime(aMoment);
    expect([ids(), list.state.loading]).toEqual([[], 'first']);
    await asked[2]!.answer({ items: rows(4), next: 4 });
    expect(ids()).toEqual([4]);

    list.restart();
    await asked[3]!.answer({ failure: '网络出错' });
    expect(list.state).toMatchObject({ items: [], failure: '网络出错', loading: 'none' });
    vi.useRealTimers();
  });

  it('is renewed at its top; the rows below stay, and loading further goes on meanwhile', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.loadMore();
    await asked[1]!.answer({ items: rows(7, 6), next: 6 });
    list.renew();
    list.loadMore();
    // A renewal leaves `loading` alone, so `loadMore` is free to ask from cursor 6 while the first
    // page is on its way again.
    expect(asked.map(({ cursor }) => cursor)).toEqual([undefined, 8, undefined, 6]);
    await asked[3]!.answer({ items: rows(5), next: 5 });
    // A new row, one that has moved up from below, and one that is gone.
    await asked[2]!.answer({ items: rows(10, 6, 8), next: 8 });
    // The last fresh row that was listed is 8, so what stood after it, 7, 6 and 5, is appended.
    // The 6 is already there further up and is dropped. 9 stood above 8 and is not in the answer,
    // so it goes.
    expect([ids(), list.state.ended, list.state.loading]).toEqual([[10, 6, 8, 7, 5], false, 'none']);
    list.loadMore();
    // The renewal answered `next: 8`, but the rows below stayed, so the cursor of the furthest
    // page still holds.
    expect(asked[4]!.cursor).toBe(5);
  });

  it.each([
    ['the first page is another one altogether', rows(30, 29), 29, false],
    ['the first page is all there is', rows(9), 0, true],
  ])('shows nothing but the renewed rows where %s', async (_, items, next, ended) => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.loadMore();
    list.renew();
    await asked[2]!.answer({ items, next });
    // The renewal replaced the rows and raised the round, so this page, asked for from cursor 8,
    // no longer has rows to follow and is dropped.
    await asked[1]!.answer({ items: rows(7), next: 7 });
    expect(ids()).toEqual(items.map(({ id }) => id));
    expect(list.state).toMatchObject({ ended, loading: 'none' });
  });

  it('looks again only for what has changed since it was asked for, or did not come', async () => {
    const { list, asked, ids } = manual(['follows']);
    list.lookAgain();
    list.refresh();
    changes.tell(['likes']);
    await asked[0]!.answer({ items: rows(9), next: 9 });
    list.lookAgain();
    expect(asked).toHaveLength(1);
    changes.tell(['follows']);
    list.lookAgain();
    // Already fresh again: asking for the first page counts, not its arrival. Only a failure makes
    // the list stale once more.
    list.lookAgain();
    expect(asked).toHaveLength(2);
    await asked[1]!.answer({ failure: '网络异常' });
    // A failed renewal is silent: nobody asked for it, so the rows stay and no failure is shown.
    expect([ids(), list.state.failure]).toEqual([[9], undefined]);
    list.lookAgain();
    await asked[2]!.answer({ items: rows(9), next: 9 });
    list.lookAgain();
    expect(asked).toHaveLength(3);
  });

  it.each([
    ['is missing', undefined],
    ['is 0', 0],
    ['did not move', 8],
  ])('ends when the cursor %s', async (_, next) => {
    const { list, asked } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.loadMore();
    // This page was asked for with cursor 8, so a `next` of 8 would bring the same page for ever.
    await asked[1]!.answer({ items: rows(7), next });
    expect(list.state.ended).toBe(true);
  });

  it('rests after a few pages without a new row, until somebody wants more', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    // With `next: 1` the cursor, the loop's `page` and the index in `asked` are the same number
    // from here on.
    await asked[0]!.answer({ items: rows(9, 8), next: 1 });
    list.loadMore();
    for (let page = 1; page <= mostInVain; page++) {
      expect(list.state).toMatchObject({ loading: 'more', rests: false });
      // Odd pages repeat listed rows, even ones are empty but go on. Both count as nothing new.
      await asked[page]!.answer({ items: page % 2 ? rows(8, 9) : [], next: page + 1, goesOn: true });
    }
    expect(asked).toHaveLength(mostInVain + 1);
    expect(list.state).toMatchObject({ loading: 'none', rests: true, ended: false });
    list.loadMore();
    expect(asked.at(-1)!.cursor).toBe(mostInVain + 1);
    await asked.at(-1)!.answer({ items: rows(7), next: 20 });
    expect([ids(), list.state.rests]).toEqual([[9, 8, 7], false]);
  });

  it('looks no further for somebody who has left or wants others', async () => {
    const { list, asked } = manual();
    list.refresh();
    list.restart();
    await asked[0]!.answer({ items: [], next: 1, goesOn: true });
    // Enters and leaves at once, so the request of `restart` is still wanted but nobody is there
    // to look further for.
    list.enter()();
    await asked[1]!.answer({ items: [], next: 1, goesOn: true });
    expect(asked).toHaveLength(2);
    // Whoever comes back goes on.
    list.enter();
    // In just this state, with no rows, `PagedListView` refreshes when it is mounted; `ended` or
    // `rests` would keep it from doing so.
    expect(list.state).toMatchObject({ loading: 'none', ended: false, rests: false });
  });

  it('keeps rows without an id apart, and knows them again', async () => {
    const { list, asked, ids } = manual();
    // Builds new objects at each call, so the rows cannot be known again by being the same object.
    const page = () => ({ items: [...rows(0, 0, 9, 0), { id: 0, price: 5 }], next: 9 });
    list.refresh();
    await asked[0]!.answer(page());
    expect(ids()).toEqual([0, 0, 9, 0, 0]);
    expect(new Set(list.state.items.map(list.keyOf)).size).toBe(5);
    list.renew();
    await asked[1]!.answer(page());
    // Were the rows without an id not recognised, 9 would be the last one in both, and the two old
    // rows below it would be added again: seven instead of five.
    expect(ids()).toEqual([0, 0, 9, 0, 0]);
  });

  it('drops an answer that a refresh has overtaken', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9), next: 9 });
    list.loadMore();
    list.refresh();
    await asked[2]!.answer({ items: rows(20), next: 20 });
    await asked[1]!.answer({ items: rows(8), next: 8 });
    expect(ids()).toEqual([20]);
    expect(list.state.loading).toBe('none');
  });

  it('keeps its rows when a refresh fails, and goes on after a failed page', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9), next: 9 });
    list.refresh();
    await asked[1]!.answer({ failure: '网络连接超时' });
    expect(list.state).toMatchObject({ failure: '网络连接超时', loading: 'none' });
    expect(ids()).toEqual([9]);
    list.loadMore();
    // The failed refresh left the cursor where it was, along with the rows.
    expect(asked[2]!.cursor).toBe(9);
    await asked[2]!.answer({ items: rows(8), next: 8 });
    expect(list.state.failure).toBeUndefined();
    expect(ids()).toEqual([9, 8]);
  });
});

describe('removing rows', () => {
  it('lets a row come back, and keeps it away from an answer that was on its way', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.remove(({ id }) => id === 9);
    list.prepend({ id: 9 });
    expect(ids()).toEqual([9, 8]);
    list.refresh();
    // The test is kept with the request on its way and filters its answer. The removal of 9 came
    // when none was out, so it binds no later answer.
    list.remove(({ id }) => id === 8);
    await asked[1]!.answer({ items: rows(9, 8), next: 8 });
    expect(ids()).toEqual([9]);
  });

  it('keeps it away from a renewal and from a further page alike', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    list.renew();
    list.loadMore();
    // 7 is not listed yet, but both requests on their way remember the test, so it is missing from
    // the further page too.
    list.remove(({ id }) => id === 9 || id === 7);
    await asked[1]!.answer({ items: rows(9, 8), next: 8 });
    await asked[2]!.answer({ items: rows(7, 6), next: 6 });
    expect(ids()).toEqual([8, 6]);
  });

  it('looks for what follows when no loaded row is left', async () => {
    const { list, asked, ids } = manual();
    list.refresh();
    await asked[0]!.answer({ items: rows(9, 8), next: 8 });
    // Starts over from the first page. The test is handed to waiting requests before this new one
    // exists; otherwise it would swallow the 7 as well.
    list.remove(() => true);
    expect(list.state.loading).toBe('first');
    // `next: 0` marks the end, which is why emptying the list again asks for nothing.
    await asked[1]!.answer({ items: rows(7), next: 0 });
    expect(ids()).toEqual([7]);
    list.remove(() => true);
    expect(asked).toHaveLength(2);
    expect(list.state).toMatchObject({ items: [], loading: 'none', ended: true });
  });
});

it('does not wait for ever', async () => {
  vi.useFakeTimers();
  const list = new PagedList<Row>({ key: (row) => row.id, load: () => new Promise(() => {}) });
  const done = list.refresh();
  // As long as the list waits for a load. The async variant lets promise callbacks run too, so the
  // failure reaches the state.
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await done).toBe(false);
  expect(list.state).toMatchObject({ loading: 'none', failure: '网络连接超时' });
  vi.useRealTimers();
});
