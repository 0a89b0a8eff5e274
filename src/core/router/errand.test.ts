/*
 * Tests that an errand asks one question at a time and drops the answer once the person has gone
 * elsewhere. Before each test `/my/vip` is pushed anew on the shared navigator, because an errand
 * remembers the top entry it began on.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { ValueNotifier } from '../state/notifier';
import { Errand } from './errand';
import { navigator } from './navigator';

beforeEach(() => {
  installBlankPages();
  navigator.reset('/index');
  void navigator.push('/my/vip');
});

const slow = (answer: string) => new Promise<string>((resolve) => setTimeout(resolve, 20, answer));

test('an answer opens something once, however often the button was tapped', async () => {
  const errand = new Errand();
  const question = vi.fn(() => slow('free'));
  // The first call sets the value before it waits, so the second returns undefined without asking.
  const answers = [errand.ask(question), errand.ask(question)];
  expect(errand.value).toBe(true);
  expect(await Promise.all(answers)).toEqual(['free', undefined]);
  expect([errand.value, question.mock.calls.length]).toEqual([false, 1]);
  // A failure reaches the caller, yet the errand is free again for the next question.
  await expect(errand.ask(() => Promise.reject(new Error('lost')))).rejects.toThrow('lost');
  expect(await errand.ask(question)).toBe('free');
});

test.each([
  ['went back', () => navigator.top!.close()],
  ['opened another page', () => void navigator.push('/my/recharge')],
  [
    'opened another page and came back',
    () => {
      // The push alone settles the errand; coming back cannot undo that.
      void navigator.push('/my/recharge');
      navigator.top!.close();
    },
  ],
  [
    'chose another tab',
    (tab: ValueNotifier<boolean>) => {
      tab.value = false;
    },
  ],
])('whoever %s has given it up, and may begin anew', async (_, leave) => {
  const tab = new ValueNotifier(true);
  const errand = new Errand(tab);
  const answer = errand.ask(() => slow('late'));
  leave(tab);
  expect(await answer).toBeUndefined();
  expect(errand.value).toBe(false);
});
