import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { VideoUrlService } from '../video_url_service';
import type { Feed, openFeed } from './feed';
import { VideoCore } from './video_core';

type Opening = Parameters<typeof openFeed>[2];

const feeds: { options: Opening; feed: Feed }[] = [];
/** What the next films wait for before their feed is there. */
let ready: Promise<unknown> = Promise.resolve();
// Vitest moves this call above the imports. That works because `feeds` and `ready` are read only
// when a film opens, long after both are set.
vi.mock('./feed', () => ({
  openFeed: async (_element: unknown, _path: string, options: Opening) => {
    const feed = { isStream: true, run: vi.fn(), again: vi.fn(), giveBack: vi.fn(async () => {}), end: vi.fn() };
    // Noted before the wait, so that a test reaches the callbacks of an opening that is still on
    // its way.
    feeds.push({ options, feed });
    await ready;
    return feed;
  },
}));

/** As much of an engine as a film needs. */
class Element extends EventTarget {
  readonly HAVE_CURRENT_DATA = 2;
  readyState = 4;
  paused = true;
  ended = false;
  seeking = false;
  loop = false;
  muted = false;
  volume = 1;
  playbackRate = 1;
  defaultPlaybackRate = 1;
  currentTime = 0;
  duration = 100;
  arrived = 30;
  /**
   * One piece from 0 to `arrived`, read anew at each call: `isBeforeGap` is therefore false
   * throughout, and refilling depends on `arrived` alone.
   */
  readonly buffered = { length: 1, start: () => 0, end: () => this.arrived };
  tell = (...names: string[]) => {
    for (const name of names) this.dispatchEvent(new Event(name));
  };
  async play() {
    this.paused = false;
    this.tell('playing');
  }
  pause() {
    if (!this.paused) this.tell('pause');
    this.paused = true;
  }
  /** Another film gets it. */
  load() {
    // A disposed core gives its element to the idle list, and a later test may get it again; what
    // tests change here has to be undone.
    Object.assign(this, { currentTime: 0, arrived: 30, ended: false });
  }
  remove() {}
  removeAttribute() {}
}

const phone = createPhone();
const cores: VideoCore[] = [];
const settle = () => vi.advanceTimersByTimeAsync(0);

async function film(more: { looping?: boolean; patience?: number } = {}) {
  const buffer = { afterRebuffer: 5000 } as never;
  const core = new VideoCore({ path: 'a', startPosition: 0, looping: false, muted: false, speed: 1, buffer, ...more });
  cores.push(core);
  const element = core.element as unknown as Element;
  await settle();
  // The first event brings the duration, without which `seekTo` does nothing; the second ends
  // 'loading', during which `timeupdate` would not move the position.
  element.tell('loadedmetadata', 'loadeddata');
  const at = (second: number) => {
    element.currentTime = second;
    element.tell('timeupdate');
  };
  return { core, element, at, feed: () => feeds.at(-1)! };
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('document', Object.assign(new EventTarget(), { createElement: () => new Element() }));
  installPhone(phone);
  vi.spyOn(phone, 'keepScreenOn');
  vi.spyOn(VideoUrlService, 'refresh').mockResolvedValue(undefined as never);
});
afterEach(() => {
  // `splice(0)` empties the list as it hands the cores over; one that its test has disposed
  // already ignores the second call.
  for (const core of cores.splice(0)) core.dispose();
  feeds.length = 0;
  ready = Promise.resolve();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a film that nobody sees stands still whatever is asked of it, and goes on only if it still should', async () => {
  const { core, element } = await film();
  await core.play();
  core.hold('unseen', true);
  phone.moveTo('paused');
  // The core follows the lifecycle in a zero timer, so the background hold is there only after
  // this.
  await settle();
  await core.play();
  expect(element.paused).toBe(true);
  // Seen again, but the client is still in the background.
  core.hold('unseen', false);
  expect(element.paused).toBe(true);
  phone.moveTo('resumed');
  await settle();
  expect(element.paused).toBe(false);
  core.hold('unseen', true);
  // Under a hold this only withdraws the wish to play, so lifting the hold starts nothing.
  await core.pause();
  core.hold('unseen', false);
  await settle();
  expect([element.paused, core.isPlaying]).toEqual([true, false]);
});

test('one film sounds at a time, and one that a finger only draws into sight not at all', async () => {
  const [first, second] = [await film(), await film()];
  await first.core.play();
  // Position 7 is what `glimpse` remembers; the film moves on to 9 and is put back to 7 when the
  // glimpse is taken back.
  second.at(7);
  second.core.glimpse(true);
  await settle();
  expect([first.element.paused, second.element.paused]).toEqual([false, false]);
  expect(second.element.volume).toBeLessThan(0.001);
  second.at(9);
  second.core.glimpse(false);
  expect([second.element.paused, second.element.currentTime]).toEqual([true, 7]);
  second.core.glimpse(true);
  await second.core.play();
  expect([first.element.paused, second.element.paused, second.element.volume]).toEqual([true, false, 1]);
  // It was chosen: letting go of it changes nothing.
  second.core.glimpse(false);
  expect(second.element.paused).toBe(false);
});

test('what comes late for a film that has ended touches nothing', async () => {
  let arrive = () => {};
  ready = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const { core, element, feed } = await film();
  void core.play();
  // Losing the film starts a second opening while the first still waits for `ready`, so only the
  // second one is wanted.
  feed().options.onChoked();
  await settle();
  expect(feeds.map(({ options }) => options.isWanted())).toEqual([false, true]);
  core.dispose();
  arrive();
  await settle();
  // Both feeds arrive after the disposal; `open` finds itself outdated and ends them instead of
  // keeping them.
  for (const { feed } of feeds) expect(feed.end).toHaveBeenCalled();
  core.setSpeed(2);
  core.hold('unseen', true);
  core.hold('unseen', false);
  core.glimpse(true);
  await Promise.all([core.play(), core.seekTo(5), settle()]);
  // The element plays another film by now.
  element.tell('playing', 'timeupdate');
  expect([element.paused, element.playbackRate, element.currentTime]).toEqual([true, 1, 0]);
  expect(phone.keepScreenOn).toHaveBeenLastCalledWith(false);
});

test('a film that has run dry waits until enough has come, whatever speed is chosen meanwhile', async () => {
  const { core, element, at, feed } = await film();
  await core.play();
  at(30);
  element.tell('waiting');
  core.setSpeed(2);
  element.tell('playing');
  // It ran dry at 30 and needs 5 seconds more, up to 35: 33 leaves the clock at rate 0, 36 lets it
  // go on at the speed chosen meanwhile.
  element.arrived = 33;
  feed().options.onMore();
  expect([element.playbackRate, core.state.state]).toEqual([0, 'buffering']);
  element.arrived = 36;
  feed().options.onMore();
  expect([element.playbackRate, core.state.state]).toEqual([2, 'playing']);
});

test('the network may fail a film: it says so only once nothing is left, and goes on by itself where it was', async () => {
  const { core, element, at, feed } = await film();
  await core.play();
  at(12);
  // At 12 there are still 18 seconds to show, so the fault stays hidden and the same feed is asked
  // again after 3 seconds.
  feed().options.onFault('network');
  expect(core.state.state).toBe('playing');
  await vi.advanceTimersByTimeAsync(3000);
  expect(feed().feed.again).toHaveBeenCalledOnce();

  at(30);
  element.tell('waiting');
  // Nothing is left at 30 and no patience was given, so this fault fails the film at once.
  feed().options.onFault('network');
  expect(phone.keepScreenOn).toHaveBeenLastCalledWith(false);
  // An element without a film stands at 0.
  at(0);
  expect(core.state).toMatchObject({ state: 'error', failures: 1, isWanted: true, position: 30 });
  expect(feed().feed.end).toHaveBeenCalledOnce();
  // Nobody fetches what nobody sees.
  core.hold('unseen', true);
  // The timer fires at 3, 6 and 9 seconds and, under the hold, only sets itself again; the next
  // turn, at 12, falls into the 3 seconds after the hold is lifted.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(feeds).toHaveLength(1);
  core.hold('unseen', false);
  await vi.advanceTimersByTimeAsync(3000);
  expect(feeds).toHaveLength(2);
  expect(feed().options.startPosition).toBe(30);
  element.tell('loadeddata');
  await settle();
  expect(core.state).toMatchObject({ state: 'playing', failures: 0, error: '' });
});

test('a film that the engine loses at one place again and again is not opened for ever', async () => {
  const { core, at, feed } = await film();
  await core.play();
  at(12);
  for (let times = 0; times < 10 && core.state.state !== 'error'; times++) {
    feed().options.onChoked();
    await settle();
  }
  expect(core.state).toMatchObject({ state: 'error', error: '视频文件已损坏，暂时无法播放' });
  // The first opening and six more: the seventh loss at second 12 exceeds `mostLosses`. Only
  // network faults set a timer, so waiting opens nothing further.
  expect(feeds).toHaveLength(7);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(feeds).toHaveLength(7);
});

test('a finger that draws a film to its end has not ended it, and draws it no further than may be seen', async () => {
  const { core, element } = await film();
  await core.play();
  core.limit = () => 40;
  // Not awaited, since this element never tells 'seeked'; the position is set before the promise
  // begins to wait.
  void core.seekTo(90);
  expect(element.currentTime).toBe(40);
  core.hold('finger', true);
  element.ended = true;
  element.tell('ended');
  expect(core.state).toMatchObject({ state: 'paused', isWanted: true });
  // The 'ended' event was passed over under the finger; `hold` looks at `element.ended` again once
  // it lifts and ends the film then.
  core.hold('finger', false);
  expect(core.state).toMatchObject({ state: 'ended', isWanted: false });
});
