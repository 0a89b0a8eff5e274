/*
 * Checks how the stack opens, closes, covers and darkens pages and dialogs. `stackOf` builds a
 * navigator for each test, so no stack is carried over. The tests play the part of the view: they
 * call `arrived` and `gone` themselves, and without such a report an entry goes on counting as in
 * motion. `entries` also holds what is still leaving, while `stack` holds only what is open, and
 * many expectations turn on that difference.
 */
import { expect, test, vi } from 'vitest';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { Application } from '../foundation/event_bus';
import { BottomNavTo } from '../foundation/events';
import { Tab } from './home_tabs';
import { Navigator } from './navigator';
import type { PlainRoute } from './routes';

function stackOf(...names: PlainRoute[]) {
  const navigator = new Navigator();
  installBlankPages(navigator);
  for (const name of names) void navigator.push(name);
  // `arrived` puts a new array in `entries` instead of changing the old one, so the loop still
  // meets each page.
  for (const entry of navigator.entries) navigator.arrived(entry);
  const shown = () => navigator.entries.map((entry) => entry.name);
  return { navigator, shown };
}

test('a page resolves with its result, and a page beneath it can close first', async () => {
  const { navigator } = stackOf('/index');
  const result = navigator.push('/msg');
  const first = navigator.top!;
  void navigator.push('/setting');
  first.close('done');
  // The first answer stands: a closed entry neither takes another answer nor settles its promise
  // again.
  first.close('again');
  expect([await result, first.answer]).toEqual(['done', 'done']);
  expect(navigator.stack.map((entry) => entry.name)).toEqual(['/index', '/setting']);
});

const dialog = (name: string, dismissible?: boolean) =>
  ({ kind: 'dialog', name, dismissible, view: () => null }) as const;

test('a page that closes takes its own dialogs along, none of another page and none that has to be answered', () => {
  const { navigator } = stackOf('/index', '/msg');
  const [, page] = navigator.entries;
  // Both stand on `/msg`; `choose` opens after `/setting` and so belongs to that page.
  const [question, update] = [navigator.open(dialog('ask')), navigator.open(dialog('update', false))];
  void navigator.push('/setting');
  const other = navigator.open(dialog('choose'));
  page!.close();
  expect([question, update, other].map(({ isOpen }) => isOpen)).toEqual([false, true, true]);
  // Closed entries must also stop counting as visible or current, or whatever listens to them
  // would carry on.
  expect([page!, question].map(({ isVisible, isCurrent }) => isVisible.value || isCurrent.value)).toEqual([
    false,
    false,
  ]);
});

test('what has closed stays closed, whatever still comes from it', async () => {
  const { navigator } = stackOf('/index');
  const popped = vi.fn();
  navigator.observers.push({ didPop: popped });
  void navigator.push('/msg');
  const page = navigator.top!;
  page.close();
  expect([page.isVisible.value, page.isCurrent.value]).toEqual([false, false]);
  // Its view may report late, and an answer may come to a page that is no longer there.
  navigator.arrived(page);
  page.close();
  page.replace('/setting');
  page.leadTo('/setting');
  // The single call to `didPop` shows that the second close does not reach the observers.
  expect([page.isOpen, page.phase, popped.mock.calls.length]).toEqual([false, 'leaving', 1]);
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/index']);
});

test('a page that one can see through covers what it shows, and hides nothing', () => {
  const { navigator } = stackOf('/index');
  const page = navigator.top!;
  const glass = navigator.open({ kind: 'page', name: 'glass', seeThrough: true, view: () => null });
  expect(navigator.isBeingCovered(page)).toBe(true);
  navigator.arrived(glass);
  // Once it has arrived, the glass takes visibility away like any page, but it does not hide the
  // page from drawing, and nothing is on its way over it any more.
  expect([page.isVisible.value, navigator.isHidden(page), navigator.isBeingCovered(page)]).toEqual([
    false,
    false,
    false,
  ]);
  navigator.open(dialog('ask'));
  // Shade is counted only up to the next page, so the dialog darkens the glass with the usual 0.54
  // and leaves the page beneath at 0.
  expect([navigator.darknessOver(page).dark, navigator.darknessOver(glass).dark]).toEqual([0, 0.54]);
});

test('a replaced page waits beneath its successor until that one has arrived', () => {
  const { navigator, shown } = stackOf('/');
  navigator.top!.replace('/index');
  // The old page is already closed but stays drawn, so that there is no gap while the new one
  // moves in.
  expect(shown()).toEqual(['/', '/index']);
  navigator.arrived(navigator.top!);
  expect(shown()).toEqual(['/index']);
});

test('a page that takes another one’s place also covers what is still leaving', () => {
  const { navigator, shown } = stackOf('/index', '/my/vip');
  const page = navigator.top!;
  // Closed but not yet reported gone, so it still has a place in `entries` above `/my/vip`.
  navigator.open({ kind: 'dialog', name: 'loading', dismissible: false, view: () => null }).close();
  page.replace('/my/works');
  expect(shown()).toEqual(['/index', '/my/vip', 'loading', '/my/works']);
});

test('a page is as dark as the darkest of what is open over it, also while one gives way to the next', () => {
  const { navigator } = stackOf('/index');
  const page = navigator.top!;
  const open = (name: string, shade?: number, showsAfter?: number) =>
    navigator.open({ kind: 'dialog', name, shade, showsAfter, view: () => null });
  // A shade of 0 counts as open without darkening anything.
  const comments = open('comments', 0);
  expect(navigator.darknessOver(page).dark).toBe(0);
  const question = open('question');
  expect(navigator.darknessOver(page)).toEqual({ dark: 0.54, rest: 0, showsAfter: 0 });
  question.close();
  open('loading', undefined, 150);
  // The shades are 0 and 0.54. The topmost alone makes it darker than the rest, so its delay of
  // 150 applies.
  expect(navigator.darknessOver(page)).toEqual({ dark: 0.54, rest: 0, showsAfter: 150 });
  expect(navigator.darknessOver(comments).dark).toBe(0.54);
  void navigator.push('/setting');
  const above = navigator.top!;
  // Darkness comes only from what lies above, so the dialogs beneath the new page do not count.
  expect(navigator.darknessOver(above).dark).toBe(0);
  // What opens while a page slides away stands on the one beneath.
  above.close();
  open('result', 0.8);
  expect(navigator.darknessOver(above).dark).toBe(0);
  // The page that slides away no longer ends the count, so the shades 0, 0.54 and 0.8 all lie over
  // `/index`, and the darkest wins.
  expect(navigator.darknessOver(page).dark).toBe(0.8);
});

test('what has closed goes, also when the page that came over it is given up before it arrives', () => {
  const { navigator } = stackOf('/index');
  const question = navigator.open({ kind: 'dialog', name: 'ask', view: () => null });
  question.close();
  void navigator.push('/my/bindphone');
  expect(navigator.leaves(question)).toBe(true);

  const old = navigator.top!;
  old.replace('/msg');
  // While its successor is open, a replaced page holds still beneath it; once that one closes too,
  // nothing is left to wait for.
  expect(navigator.leaves(old)).toBe(false);
  navigator.top!.close();
  expect(navigator.leaves(old)).toBe(true);
});

test('going far back moves only what was seen', () => {
  const { navigator, shown } = stackOf('/index', '/msg', '/setting', '/profile');
  navigator.popUntil((entry) => entry.name === '/index');
  // `/msg` and `/setting` were covered and go at once; `/profile` was on screen and stays in
  // `entries` until the view reports it gone.
  expect(shown()).toEqual(['/index', '/profile']);
  expect(navigator.top!.isVisible.value).toBe(true);
  navigator.gone(navigator.entries[1]!);
  expect(shown()).toEqual(['/index']);
});

test('a dialog leaves its page visible, a page does not', () => {
  const { navigator } = stackOf('/index');
  const [page] = navigator.entries;
  const dialog = navigator.open({ kind: 'dialog', name: 'ask', dismissible: false, view: () => null });
  expect([page!.isVisible.value, page!.isCurrent.value]).toEqual([true, false]);
  void navigator.push('/msg');
  expect(page!.isVisible.value).toBe(false);
  navigator.top!.close();
  dialog.close();
  expect([page!.isVisible.value, page!.isCurrent.value]).toEqual([true, true]);
});

test('the back gesture asks the guard, keeps what must stay and reports the last page', async () => {
  const { navigator } = stackOf('/index');
  // The home is the last entry, so the gesture is left to the caller.
  expect(await navigator.back()).toBe(false);
  void navigator.push('/bugreport');
  const form = navigator.top!;
  form.backGuard = () => false;
  // True means that the gesture was dealt with, even though the guard kept the page.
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

test('a page that gives its place away takes its dialogs along, and whoever waits for it goes on waiting', async () => {
  const { navigator } = stackOf('/index');
  const result = navigator.push('/forgot_password');
  const page = navigator.top!;
  const ask = (dismissible?: boolean) =>
    navigator.open({ kind: 'dialog', name: dismissible === false ? 'update' : 'ask', dismissible, view: () => null });
  const question = ask();
  const update = ask(false);
  // The successor is placed beneath `update`, which stays on top, hence `topPage` and not `top`
  // below.
  page.replace('/login');
  expect([question.isOpen, update.isOpen, navigator.topPage!.name]).toEqual([false, true, '/login']);
  navigator.topPage!.close('13800000001');
  // The first page's promise was settled with that of its successor, so the answer passes through.
  expect(await result).toBe('13800000001');

  // What has to be answered outlives every way home.
  navigator.popUntil(({ name }) => name === '/index');
  // The new home is put beneath `update`, not on top of it.
  navigator.reset('/index');
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/index', 'update']);
});

test('what has to be answered keeps no page open beneath it', () => {
  const { navigator } = stackOf('/index', '/login');
  navigator.open({ kind: 'dialog', name: 'result', dismissible: false, view: () => null });
  // `result` would pass this test by its name. It is not asked, so the search goes on down to
  // `/index` and `/login` closes.
  navigator.popUntil(({ name }) => name !== '/login');
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/index', 'result']);
});

test('behind the last page of a start without a home the client begins anew', async () => {
  const { navigator } = stackOf('/');
  navigator.top!.replace('/my/download');
  // `/my/download` is the last page but no home, so closing it puts `/` in its place; from `/` the
  // next gesture has nowhere to go.
  expect(await navigator.back()).toBe(true);
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/']);
  expect(await navigator.back()).toBe(false);
});

test('what opens by itself waits until no film fills the phone', async () => {
  const { navigator } = stackOf('/index');
  // With no film open this resolves at once.
  await navigator.untilSmall();
  const film = navigator.open({ kind: 'page', name: 'film', enlarges: true, view: () => null });
  let isOver = false;
  const waiting = navigator.untilSmall().then(() => {
    isOver = true;
  });
  // Gives the waiting promise a turn, so that resolving too early would show.
  await Promise.resolve();
  expect(isOver).toBe(false);
  film.close();
  await waiting;
});

test('a link to the home, or to one of its tabs, leads to the one that is there', async () => {
  const { navigator } = stackOf('/index', '/msg');
  const heard = vi.fn();
  const stop = Application.eventBus.on(BottomNavTo, ({ tabIndex }) => heard(tabIndex));
  expect([await navigator.follow('/index'), await navigator.follow('/ad')]).toEqual([true, false]);
  expect(await navigator.follow('/game')).toBe(true);
  stop();
  // `/index` is no tab and only pops back to the home; `/game` also tells the bar which tab to
  // show, so one event is heard.
  expect(heard.mock.calls).toEqual([[Tab.game]]);
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/index']);
});

test('what a success leads to is not passed a second time on the way back', () => {
  const { navigator, shown } = stackOf('/index', '/my/works', '/msg', '/my/vip');
  navigator.top!.leadTo('/my/works');
  navigator.arrived(navigator.top!);
  // The earlier `/my/works` and the `/msg` opened over it are gone, and `/my/vip` is dropped once
  // its successor has arrived.
  expect(shown()).toEqual(['/index', '/my/works']);
  navigator.open(dialog('update', false));
  void navigator.push('/setting');
  navigator.top!.leadTo('/my/works');
  // The older `/my/works` beneath `update` closes, but the dialog itself stays and now lies under
  // the new page.
  expect(navigator.stack.map(({ name }) => name)).toEqual(['/index', 'update', '/my/works']);
});
