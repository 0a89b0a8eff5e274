/*
 * Checks `PlayerGestures` without a screen or a film. A plain object takes the player's place and
 * writes down each call, so that the tests can compare both the calls and their order. The fake
 * timers move the clock too, on which the gestures rely for telling taps from a finger that holds.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type GestureTarget, PlayerGestures } from './player_gestures';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const size = { width: 400, height: 200 };

/**
 * Brightness and volume are plain fields that the gestures write to, so they are read from
 * `target`; everything called as a method ends up in `done`.
 */
function playerAt(position: number, duration = 600) {
  const done: string[] = [];
  const target: GestureTarget = {
    position,
    duration,
    isPlaying: true,
    brightness: 0.5,
    volume: 0.5,
    seekTo: (to) => void done.push(`seek ${to}`),
    hurry: (speed) => void done.push(`speed ${speed}`),
    tap: () => void done.push('tap'),
    doubleTap: () => void done.push('double tap'),
  };
  return { target, done, gestures: new PlayerGestures(target) };
}

// In the first row the finger is noticed at 110 and ends at 300: 190 of 400 units times 120
// seconds is 57, so 100 becomes 157. In the last it goes from 30 to 80, a quarter of the height,
// and 0.5 falls to 0.25.
test.each([
  ['across seeks', [100, 100], [300, 100], { brightness: 0.5, volume: 0.5 }, ['seek 157']],
  ['across stops at the beginning', [300, 100], [0, 100], { brightness: 0.5, volume: 0.5 }, ['seek 13']],
  ['up on the left is brighter', [50, 180], [50, 70], { brightness: 1, volume: 0.5 }, []],
  ['down on the right is quieter', [350, 20], [350, 80], { brightness: 0.5, volume: 0.25 }, []],
] as const)('%s', (_, [x, y], [toX, toY], levels, done) => {
  const player = playerAt(100);
  player.gestures.down({ x, y });
  // A finger is noticed after ten units; what it does counts from there.
  const near = { x: x + Math.sign(toX - x) * 10, y: y + Math.sign(toY - y) * 10 };
  // This move only settles what the finger does and sets the new start; the next one brings the
  // first changed value.
  player.gestures.move(near, size);
  player.gestures.move({ x: toX, y: toY }, size);
  player.gestures.up();
  expect(player.target).toMatchObject(levels);
  expect(player.done).toEqual(done);
});

test('taps, two of them, and a finger that stays', () => {
  const { gestures, done } = playerAt(0);
  const tap = () => {
    gestures.down({ x: 5, y: 5 });
    gestures.up();
  };
  tap();
  tap();
  vi.advanceTimersByTime(1000);
  tap();
  vi.advanceTimersByTime(1000);
  gestures.down({ x: 5, y: 5 });
  // Longer than the 500 ms after which holding plays faster, so leaving ends the speed and is no
  // tap.
  vi.advanceTimersByTime(600);
  gestures.up();
  expect(done).toEqual(['tap', 'double tap', 'tap', 'speed 2', 'speed undefined']);
});

test('a film of unknown length is not sought, and a finger taken away seeks nothing', () => {
  const unknown = playerAt(0, 0);
  unknown.gestures.down({ x: 0, y: 0 });
  unknown.gestures.move({ x: 200, y: 0 }, size);
  unknown.gestures.up();
  const { gestures, done } = playerAt(100);
  gestures.down({ x: 0, y: 0 });
  // 50 begins the seek and 200 gives it a target; `cancel` must drop that target.
  for (const x of [50, 200]) gestures.move({ x, y: 0 }, size);
  gestures.cancel();
  expect([...done, ...unknown.done.filter((one) => one !== 'tap')]).toEqual([]);
});
