/*
 * Checks that FilmPlayer runs one seek at a time while the finger moves: 10 starts one that never
 * settles, 20 and 50 only replace the waiting place, and `endSeek` sends 50 at once.
 */
import { expect, test, vi } from 'vitest';
import { FilmPlayer } from './film_player';
import type { VideoCore } from './video_core';

test('a finger that leaves the progress need not wait for the places that it passed', () => {
  // As on a slow network: no picture has arrived yet.
  const seekTo = vi.fn(() => new Promise<void>(() => {}));
  class Player extends FilmPlayer {
    readonly core = { seekTo, hold() {}, state: { position: 3 } } as unknown as VideoCore;
    dispose() {}
  }
  const player = new Player();
  player.beginSeek();
  for (const second of [10, 20, 50]) player.seekAlong(second);
  expect(seekTo.mock.calls).toEqual([[10]]);
  player.endSeek();
  expect(seekTo.mock.calls).toEqual([[10], [50]]);
});
