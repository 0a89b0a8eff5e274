/*
 * Tests `Film` against a service running in the same process, with a fake in place of the player.
 * `Film` gets its players from `make`; the tests let time pass on them by hand and then look at
 * the film's state or at the requests that reached the service. The setup of globals and login is
 * shared by all tests, while rules and recorded requests are cleared before each.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { FilmPlayer } from '@/core/playback/engine/film_player';
import type { VideoCore } from '@/core/playback/engine/video_core';
import type { VideoValue } from '@/core/playback/engine/video_value';
import { OtherAPI } from '@/core/services/api/api_other';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { UpdateUser, UpdateUserLoginState } from '@/core/state/user_bloc';
import { marks, viewerMarks } from '@/core/state/viewer_marks';
import { AppConfig } from '@/domain/models/app_config';
import { User } from '@/domain/models/user';
import { VideoModel } from '@/domain/models/video';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { longVideos } from '../../../service/content';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { Film } from './film';

/** A player without an engine: the test says where it is. */
class FakePlayer extends FilmPlayer {
  readonly core: VideoCore;
  readonly value: Store<VideoValue>;

  constructor(
    readonly path: string,
    readonly startPosition: number,
  ) {
    super();
    // Ready at once and 100 seconds long, so that seconds are easily read as parts of the length.
    const value = new Store<VideoValue>({
      state: 'ready',
      isWanted: false,
      error: '',
      failures: 0,
      position: startPosition,
      duration: 100,
      buffered: 100,
      width: 16,
      height: 9,
      hasPicture: true,
      isSilenced: false,
    });
    this.value = value;
    // `Object.assign` gives back the store itself, so `core` and `value` are one object and what
    // `play` sets is seen through both. The cast is needed because only a few members of a real
    // core are there.
    this.core = Object.assign(value, {
      limit: () => undefined,
      play: async () => value.set({ state: 'playing' }),
      pause: async () => value.set({ state: 'paused' }),
      seekTo: async (position: number) => value.set({ position }),
      hold: () => {},
    }) as unknown as VideoCore;
    // Defined separately because `Object.assign` would read a getter once and keep that answer for
    // good.
    Object.defineProperty(value, 'isPlaying', { get: () => value.state.state === 'playing' });
  }

  dispose(): void {
    this.value.dispose();
  }

  /** Plays on for so many seconds. */
  pass(seconds: number): void {
    // Four steps to a second. Whoever listens can pause the film between two of them, and the loop
    // then ends early; 0.25 adds up without rounding, so positions can be compared exactly.
    for (let step = 0; step < seconds * 4; step++) {
      if (!this.isPlaying) return;
      this.value.set({ position: this.position + 0.25 });
    }
  }
}

let client: InProcess;
beforeAll(async () => {
  // The service has to run before the configuration is asked of it below.
  client = await startInProcess();
  installPhone(createPhone());
  ServerConfig.appConfig = AppConfig.fromJson((await OtherAPI.getConfig()).data);
  ServerConfig.playGateEnabled = true;
  BlocObj.user.add(new UpdateUser(User.of({ id: 5 })));
  BlocObj.user.add(new UpdateUserLoginState(true));
});
afterAll(() => client.close());
beforeEach(async () => {
  await client.door.clearRules();
  await client.door.clearRequests();
});

const make = (path: string, startPosition: number) => new FakePlayer(path, startPosition);
const [first, second] = longVideos as [(typeof longVideos)[0], (typeof longVideos)[0]];
/**
 * The positions reported for one film, in the order they came in. Choosing by hash keeps the
 * reports of other films out.
 */
const told = async (wanted: string) => {
  const seen = (await client.door.requests('/history/add')).map(({ params }) => params as Record<string, unknown>);
  return seen.filter(({ hash }) => hash === wanted).map(({ position }) => position);
};

test('nobody sees more of a paid film than its free part, however it was opened; bought, it goes on there', async () => {
  const video = VideoModel.of({ id: 900, hash: first.hash, price: 500, preview_time: 10 });
  // One second before the end of the free part: of the 60 seconds asked for below only four steps
  // are played, and the film stands at 10.
  const film = new Film(video, make, { position: 9 });
  await film.play();
  film.state.player!.pass(60);
  expect(film.state).toMatchObject({ isOffered: true });
  expect(film.position).toBe(10);
  // Asking once more at the end of the free part must not start it again.
  await film.play();
  expect(film.state.player!.isPlaying).toBe(false);

  // The preview goes back to 0, plays and takes the offer away.
  await film.preview();
  expect([film.position, film.state.player!.isPlaying, film.state.isOffered]).toEqual([0, true, false]);
  film.state.player!.pass(60);
  // The purchase alone sets the film going again, with no call to `play`; from 10 it then plays 20
  // seconds to 30.
  viewerMarks.set(marks.boughtVideo(900), true);
  expect(film.state.player!.isPlaying).toBe(true);
  film.state.player!.pass(20);
  expect(film.position).toBe(30);
  film.dispose();
});

test('the service hears of a film once it was watched, and where it was left', async () => {
  const film = new Film(VideoModel.of({ id: 901, hash: second.hash }), make);
  await film.play();
  film.state.player!.pass(2);
  film.pause();
  await film.play();
  film.state.player!.pass(3);
  // Two and three seconds make 5 of 100, hence 0.05: the pause between them does not start the
  // count anew. The report travels by itself, so the test has to wait for it.
  await vi.waitFor(async () => expect(await told(second.hash)).toEqual([0.05]));
  film.state.player!.pass(25);
  // Leaving at 30 seconds sends the second report, 0.3.
  film.dispose();
  await vi.waitFor(async () => expect(await told(second.hash)).toEqual([0.05, 0.3]));
});

test('a film that is no longer wanted gets no player; a new one goes on where it was', async () => {
  const { hash } = longVideos[4]!;
  const film = new Film({ hash }, make, { position: 20 });
  // Not awaited, so that `release` comes while the player is still being prepared.
  const opening = film.prepare();
  film.release();
  await opening;
  expect(film.state.player).toBeUndefined();
  await film.play();
  film.state.player!.pass(5);
  film.release();
  await film.play();
  // Started at 20 and played for five seconds: the new player has to be made with 25.
  expect(film.state.player!.startPosition).toBe(25);
  expect(await told(hash)).toEqual([]);
  film.dispose();
});

test('what the network does not bring comes by itself; what is gone says so and is left alone', async () => {
  const hash = longVideos[5]!.hash;
  // Both paths to the playlist have to fail, or the film would still open through the other one.
  for (const host of ['', '/backup']) await client.door.rule({ path: `${host}/m3/${hash}.m3`, status: 503 });
  const film = new Film({ hash }, make);
  await film.play();
  // `play` does not throw here; the failure is only counted in the state.
  expect(film.state).toMatchObject({ player: undefined, failures: 1, isGone: false });
  await client.door.clearRules();
  // Nobody calls `play` again: the film has to try by itself within these five seconds.
  await vi.waitFor(() => expect(film.state.player?.isPlaying).toBe(true), 5_000);
  film.dispose();

  const gone = new Film({ hash: 'f'.repeat(32) }, make);
  await gone.play();
  // Being gone is not counted as a failure, which sets it apart from the 503 above.
  expect(gone.state).toMatchObject({ player: undefined, failures: 0, isGone: true });
  gone.dispose();
});
