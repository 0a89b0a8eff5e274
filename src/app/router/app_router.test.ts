/*
 * Checks that the two page tables together hold each route once, which names links may open, and
 * which transition a route gets.
 */
import { expect, test } from 'vitest';
import { AppRouter } from './app_router';
import { routeTable } from './route_table';
import { startPages } from './start_pages';

test('there are a hundred routes, each in one place', async () => {
  const names = await AppRouter.names();
  // Whoever adds or removes a route changes this number too. Names without a leading slash are not
  // counted.
  expect(names).toHaveLength(100);
  expect(new Set(names).size).toBe(100);
  expect(Object.keys(routeTable).filter((name) => name in startPages)).toEqual([]);
});

// The refused names differ in kind: unknown, closed to links, without a leading slash, or, like
// 'constructor', a member that every plain object inherits.
test.each([
  ['/my/vip', true],
  ['/index', true],
  ['/my/vips', false],
  ['/', false],
  ['/ad', false],
  ['/env_switch', false],
  ['/my/mode', false],
  ['LongVideoPage', false],
  ['constructor', false],
])('a link to %s: %s', async (name, open) => {
  expect(await AppRouter.isOpenToLinks(name)).toBe(open);
});

test.each([
  ['/login', 'slide_up'],
  ['/search', 'fade'],
  ['/setting', undefined],
])('%s comes with %s', (name, transition) => {
  expect(AppRouter.onGenerateRoute(name, undefined).transition).toBe(transition);
});
