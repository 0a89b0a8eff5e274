import { expect, test } from 'vitest';
import { notYetPages } from '../not_yet';
import { AppRouter } from './app_router';
import { routeTable } from './route_table';

test('there are a hundred routes, each built or announced but never both', () => {
  expect(AppRouter.names).toHaveLength(100);
  expect(Object.keys(routeTable).filter((name) => name in notYetPages)).toEqual([]);
});

test.each([
  ['/my/vip', true],
  ['/my/vips', false],
  ['/', false],
  ['/ad', false],
  ['/env_switch', false],
  ['/my/mode', false],
  ['LongVideoPage', false],
  ['constructor', false],
])('a link to %s: %s', (name, open) => {
  expect(AppRouter.isOpenToLinks(name)).toBe(open);
});

test.each([
  ['/login', 'slide_up'],
  ['/search', 'fade'],
  ['/setting', undefined],
])('%s comes with %s', (name, transition) => {
  expect(AppRouter.onGenerateRoute(name, undefined)?.transition).toBe(transition);
});

test('an unknown name has no page of its own', () => {
  expect(AppRouter.onGenerateRoute('/nowhere', undefined)).toBeUndefined();
  expect(AppRouter.onUnknownRoute('/nowhere', undefined).transition).toBe('none');
});
