/*
 * Checks that a watched object calls its listener once for each field that gets a different value,
 * stays silent when an equal one is assigned, and falls silent for good once the subscription is
 * ended.
 */
import { expect, test, vi } from 'vitest';
import { watch, watched } from './watched';

test('a watched object tells of every new value, and of nothing else', () => {
  const object = watched({
    list: [1],
    name: 'a',
    get label() {
      return `${this.name} ${this.list.length}`;
    },
  });
  const heard = vi.fn();
  const end = watch(object, heard);
  object.name = 'a';
  expect(heard).not.toHaveBeenCalled();
  object.list = [1, 2];
  object.name = 'b';
  expect([object.label, heard.mock.calls.length]).toEqual(['b 2', 2]);
  end();
  object.name = 'c';
  expect(heard).toHaveBeenCalledTimes(2);
});
