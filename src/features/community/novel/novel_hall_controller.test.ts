/*
 * Runs the hall's controller against a service started in this process. The first case lets a
 * shelf load, has the next one refused and looks for the failure with no rows left; the second
 * looks at the state alone.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { type InProcess, startInProcess } from '../../../../tests/support/in_process';
import { NovelHallController } from './novel_hall_controller';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
});
afterAll(() => client.close());

it('a shelf that cannot be loaded does not show the chapters of the last one', async () => {
  const hall = new NovelHallController(undefined);
  const { entries } = hall;
  await entries.refresh();
  expect(entries.state.items.length).toBeGreaterThan(0);
  // Set after the first load has filled the list, so that the empty list below proves the old rows
  // were dropped.
  await client.door.rule({ path: '/community/list', code: 9 });
  hall.switchShelf(2);
  await vi.waitFor(() => expect(entries.state.failure).toBe('小说内容加载失败，请稍后再试'));
  expect(entries.state.items).toEqual([]);
  // The client is shared by both cases, so the rule is taken away again.
  await client.door.clearRules();
});

it('another shelf is searched for what stands in the field', () => {
  const hall = new NovelHallController(undefined);
  hall.type('长夜灯 ');
  hall.switchShelf(2);
  expect(hall.state).toEqual({ shelf: 2, text: '长夜灯 ', keyword: '长夜灯' });
});
