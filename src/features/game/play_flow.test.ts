/*
 * Runs GamePlayFlow against an in-process service, signed in beforehand because play gives up at
 * once without a login. The one test taps twice, closes the game and taps again, and reads the
 * outcome from the requests received and the navigator's stack.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { navigator } from '@/core/router/navigator';
import { Game } from '@/domain/models/game';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { installBlankPages } from '../../../tests/support/blank_pages';
import { type InProcess, signIn, startInProcess } from '../../../tests/support/in_process';
import { GamePlayFlow } from './play_flow';

let client: InProcess;
beforeAll(async () => {
  client = await startInProcess();
  installPhone(createPhone());
  installBlankPages();
  await signIn();
});
afterAll(() => client.close());

test('two taps start one game, also where nothing is asked on the way', async () => {
  navigator.open(navigator.routes.page('/index', undefined));
  const flow = new GamePlayFlow();
  const game = { ...Game.empty, id: 1, platform_code: 'gems', url: 'gems' };
  await client.door.rule({
    path: '/game/enter_url',
    code: 1,
    data: { enter_url: `${client.service}/games/gems` },
    delay: 50,
  });
  // The first call sets isStarting before it awaits anything, so the second returns without a
  // request; false skips the money question.
  const taps = [flow.play(game, false), flow.play(game, false)];
  await expect.poll(() => navigator.stack.map(({ name }) => name)).toContain('/game/play');
  expect(await client.door.requests('/game/enter_url')).toHaveLength(1);
  expect(navigator.stack.filter(({ name }) => name === '/game/play')).toHaveLength(1);
  // The next one can be touched at once, however long the new balance takes.
  await client.door.rule({ path: '/user/user_info', delay: 3000, times: 1 });
  // Closing the page ends the push that enter awaits; only then is isStarting cleared and can the
  // next tap count.
  navigator.popUntil(() => false);
  await Promise.all(taps);
  const next = flow.play(game, false);
  await expect.poll(() => navigator.top!.name).toBe('/game/play');
  navigator.popUntil(() => false);
  await next;
});
