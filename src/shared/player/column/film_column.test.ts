/*
 * Drives a FilmColumn with stub films and fake timers to pin down the order in which neighbours
 * are prepared. Each stub logs its prepare call and keeps the callback given to onSettled, so the
 * test itself decides when a film has settled.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type ColumnFilm, FilmColumn } from './film_column';

let prepared: number[];
let settle: Map<number, () => void>;

const film = (index: number): ColumnFilm => ({
  prepare: () => void prepared.push(index),
  setActive() {},
  leave() {},
  release() {},
  onSettled: (act) => void settle.set(index, act),
});

beforeEach(() => {
  vi.useFakeTimers();
  prepared = [];
  settle = new Map();
});
afterEach(() => vi.useRealTimers());

test('the line belongs to the film that is on, then to the next one, then to the rest', () => {
  const films = [0, 1, 2, 3].map(film);
  const lookAhead = vi.fn();
  const column = new FilmColumn({ at: (index) => films[index], lookAhead });
  column.setVisible(true);
  column.choose(1);
  vi.advanceTimersByTime(60_000);
  // Film 1 has not settled, so even long after the swipe delay nothing may be prepared.
  expect(prepared).toEqual([]);
  settle.get(1)!();
  expect(prepared).toEqual([2]);
  expect(lookAhead).not.toHaveBeenCalled();
  settle.get(2)!();
  expect(prepared).toEqual([2, 0]);
  expect(lookAhead).toHaveBeenCalledWith(1);

  // Whoever moves on in between has other neighbours.
  column.choose(2);
  vi.advanceTimersByTime(1_000);
  // This callback belongs to the round begun for film 2; choosing film 3 starts another round, so
  // calling it late must change nothing.
  const late = settle.get(2)!;
  column.choose(3);
  late();
  expect(prepared).toEqual([2, 0]);
  column.end();
});
