import { expect, test } from 'vitest';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { Navigator } from './navigator';

function stackOf(...names: string[]) {
  const navigator = new Navigator();
  installBlankPages(navigator);
  for (const name of names) void navigator.push(name);
  for (const entry of navigator.entries) navigator.arrived(entry);
  const shown = () => navigator.entries.map((entry) => entry.name);
  return { navigator, shown };
}

test('a page resolves with its result, and a page beneath it can close first', async () => {
  const { navigator } = stackOf('/index');
  const result = navigator.push<string>('/first');
  const first = navigator.top!;
  void navigator.push('/second');
  first.close('done');
  first.close('again');
  expect(await result).toBe('done');
  expect(navigator.stack.map((entry) => entry.name)).toEqual(['/index', '/second']);
});

test('a replaced page waits beneath its successor until that one has arrived', async () => {
  const { navigator, shown } = stackOf('/');
  await navigator.replace('/index');
  expect(shown()).toEqual(['/', '/index']);
  navigator.arrived(navigator.top!);
  expect(shown()).toEqual(['/index']);
});

test('going far back moves only what was seen', () => {
  const { navigator, shown } = stackOf('/index', '/a', '/b', '/c');
  navigator.popUntil((entry) => entry.name === '/index');
  expect(shown()).toEqual(['/index', '/c']);
  expect(navigator.top!.isVisible.value).toBe(true);
  navigator.gone(navigator.entries[1]!);
  expect(shown()).toEqual(['/index']);
});

test('a dialog leaves its page visible, a page does not', () => {
  const { navigator } = stackOf('/index');
  const [page] = navigator.entries;
  const dialog = navigator.open({ kind: 'dialog', name: 'ask', dismissible: false, view: () => null });
  expect([page!.isVisible.value, page!.isCurrent.value]).toEqual([true, false]);
  void navigator.push('/over');
  expect(page!.isVisible.value).toBe(false);
  navigator.pop();
  dialog.close();
  expect([page!.isVisible.value, page!.isCurrent.value]).toEqual([true, true]);
});

test('the back gesture asks the guard, keeps what must stay and reports the last page', async () => {
  const { navigator } = stackOf('/index');
  expect(await navigator.back()).toBe(false);
  void navigator.push('/form');
  const form = navigator.top!;
  form.backGuard = () => false;
  expect(await navigator.back()).toBe(true);
  expect(form.isOpen).toBe(true);
  const loading = navigator.open({ kind: 'dialog', name: 'loading', dismissible: false, view: () => null });
  await navigator.back();
  expect(loading.isOpen).toBe(true);
  loading.close();
  form.backGuard = undefined;
  await navigator.back();
  expect(form.isOpen).toBe(false);
});
