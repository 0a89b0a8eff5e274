import { Store } from '@/core/state/notifier';
import { phone } from '@/platform/phone';
import { WakelockOwner } from '../../services/device/screen';
import type { BufferConfig } from '../video_player_optimizer';
import { VideoUrlService } from '../video_url_service';
import { type Feed, faultOfFile, openFeed, type VideoFault } from './feed';
import { leaveSound, playerVolume, takeSound } from './sound';
import { bufferedTo, giveBackElement, isBeforeGap, takeElement } from './video_elements';
import { VideoPlaces } from './video_places';
import { faultTexts, nothing, type VideoPlayerState, type VideoValue } from './video_value';

interface VideoSource {
  /** A path of the phone or an address of the network. */
  path: string;
  startPosition: number;
  looping: boolean;
  muted: boolean;
  speed: number;
  buffer: BufferConfig;
  /** Milliseconds that a film which has run dry waits for the network before it gives up; 0 unless given. */
  patience?: number;
}

/** Nobody hears it. From 0, or muted, the engine has to open its sound first, and the picture hesitates meanwhile. */
const unheard = 1e-4;
/** Milliseconds between two attempts while there is still film to show. */
const nextAttempt = 3_000;
/** A piece may have been kept, and come from two hosts; a film that is lost more often at one place is not sound. */
const mostLosses = 6;
/** Seconds. */
const newPlace = 5;

/** Why a film stands still although it should play. */
type HoldReason = 'unseen' | 'background' | 'finger';

/**
 * One film in one element, from its opening to its disposal. The short-form and the long-form player are faces of it.
 *
 * A film that nobody sees, since its page is covered, gone or in the background, stands still whatever was asked of
 * it, and goes on afterwards if it still should. Pages that see to this themselves come first: the hold follows a
 * moment later.
 */
export class VideoCore extends Store<VideoValue> {
  readonly element: HTMLVideoElement = takeElement();
  readonly places = new VideoPlaces(this.element, (isSeen) => this.hold('unseen', !isSeen));
  /** Seconds that may be seen of the film now; undefined when it is all of it. */
  limit: () => number | undefined = () => undefined;
  private readonly holds = new Set<HoldReason>();
  private readonly over = new AbortController();
  private readonly stopWatching: (() => void)[];
  private feed: Feed | undefined;
  /** Counts the openings, so that a late one is dropped. */
  private opening = 0;
  /** Where it was when it began to move without being wanted. */
  private glimpsedFrom: number | undefined;
  private refilling = false;
  private speed: number;
  private attempt: ReturnType<typeof setTimeout> | undefined;
  /** When the network failed a film that had nothing left to show. */
  private drySince: number | undefined;
  /** Where the engine last let go of the film, and how often it did so there. */
  private lostAt = 0;
  private losses = 0;

  constructor(private readonly source: VideoSource) {
    super(nothing);
    this.speed = source.speed;
    this.setSpeed(source.speed);
    this.element.loop = source.looping;
    this.element.muted = source.muted;
    this.element.volume = playerVolume.value;
    this.listen();
    this.stopWatching = [
      playerVolume.notifier.subscribe(() => {
        this.element.volume = playerVolume.value;
      }),
      phone.lifecycle.subscribe(() => this.followLifecycle()),
    ];
    this.followLifecycle();
    void this.open(source.startPosition);
  }

  get isPlaying(): boolean {
    const { state, isWanted } = this.state;
    return state === 'playing' || (isWanted && (state === 'buffering' || state === 'loading'));
  }

  /** Resolves when the film plays, or at once while it is not ready: it then begins by itself. */
  async play(): Promise<void> {
    if (this.disposed) return;
    this.set({ isWanted: true });
    await this.apply();
  }

  async pause(): Promise<void> {
    this.set({ isWanted: false });
    await this.apply();
  }

  /**
   * Lets the picture move, without a sound, while a finger draws it into sight; `play` then only adds the sound.
   * False takes that back, for a film that was not chosen.
   */
  glimpse(isInSight: boolean): void {
    const from = this.glimpsedFrom;
    if (this.disposed || this.state.isWanted || isInSight === (from !== undefined)) return;
    this.glimpsedFrom = isInSight ? this.state.position : undefined;
    this.apply().catch(() => {});
    if (from !== undefined) this.element.currentTime = from;
  }

  /** Resolves when the picture of the new position is there; nothing happens before the film is ready. */
  async seekTo(position: number): Promise<void> {
    const { duration, state } = this.state;
    if (this.disposed || duration === 0 || state === 'error') return;
    const target = Math.min(Math.max(0, position), duration, this.limit() ?? duration);
    this.set({ position: target });
    this.feed?.run();
    this.element.currentTime = target;
    const arrived = new AbortController();
    await new Promise<void>((resolve) => {
      const { signal } = arrived;
      this.element.addEventListener('seeked', () => resolve(), { signal });
      this.element.addEventListener('emptied', () => resolve(), { signal });
      this.over.signal.addEventListener('abort', () => resolve(), { signal });
    });
    arrived.abort();
  }

  setSpeed(speed: number): void {
    // The element may play another film by then.
    if (this.disposed) return;
    this.speed = speed;
    // A film that opens takes the default.
    this.element.defaultPlaybackRate = speed;
    if (!this.refilling) this.element.playbackRate = speed;
  }

  /** Opens the film again where it stopped, with a fresh playlist. */
  async retry(): Promise<void> {
    if (this.state.state !== 'error') return;
    this.set({ state: 'loading', error: '' });
    await this.reopen();
  }

  override dispose(): void {
    if (this.disposed) return;
    this.over.abort();
    clearTimeout(this.attempt);
    for (const stop of this.stopWatching) stop();
    WakelockOwner.release(this);
    leaveSound(this);
    this.feed?.end();
    giveBackElement(this.element);
    super.dispose();
  }

  private async reopen(): Promise<void> {
    clearTimeout(this.attempt);
    const opening = ++this.opening;
    await VideoUrlService.refresh(this.source.path).catch(() => {});
    if (!this.disposed && opening === this.opening) await this.open(this.state.position);
  }

  private async open(position: number, ready?: Promise<unknown>): Promise<void> {
    const opening = ++this.opening;
    const { path, buffer } = this.source;
    const { isWanted, isSilenced, failures, error } = this.state;
    this.feed?.end();
    this.feed = undefined;
    // What failed says so until a picture is there.
    const state = error === '' ? 'loading' : 'error';
    this.set({ ...nothing, isWanted, isSilenced, failures, error, state, position });
    const isCurrent = () => !this.disposed && opening === this.opening;
    try {
      await ready;
      if (!isCurrent()) return;
      const feed = await openFeed(this.element, path, {
        isWanted: isCurrent,
        startPosition: position,
        buffer,
        onMore: () => {
          this.drySince = undefined;
          this.checkRefill();
        },
        onFault: (fault) => this.meet(fault),
        onChoked: () => this.lose('broken'),
      });
      if (!isCurrent()) return feed?.end();
      this.feed = feed;
      if (this.state.isWanted) this.apply().catch(() => {});
    } catch {
      if (isCurrent()) this.fail('network');
    }
  }

  private async apply(): Promise<void> {
    const { element } = this;
    if (this.disposed || this.state.state === 'error') return;
    if (this.holds.size > 0 || (!this.state.isWanted && this.glimpsedFrom === undefined)) {
      element.pause();
      return;
    }
    if (!this.state.isWanted) {
      element.volume = unheard;
      this.feed?.run();
      await element.play().catch((error: DOMException) => {
        if (error.name !== 'NotAllowedError') throw error;
        // Before the first touch nothing may sound, however softly.
        element.muted = true;
        return element.play();
      });
      return;
    }
    element.volume = playerVolume.value;
    if (this.glimpsedFrom !== undefined) {
      this.glimpsedFrom = undefined;
      element.muted = this.source.muted;
    }
    if (!this.source.muted) takeSound(this);
    if (!this.feed) return;
    this.feed.run();
    const playing = this.start();
    if (element.readyState >= element.HAVE_CURRENT_DATA) await playing;
    // Nobody waits for a film without a picture; what goes wrong with it is in its state.
    else playing.catch(() => {});
  }

  private async start(): Promise<void> {
    try {
      await this.element.play();
    } catch (error) {
      const { name } = error as DOMException;
      // A pause or another film came in between.
      if (name === 'AbortError' || this.disposed) return;
      if (name !== 'NotAllowedError' || this.element.muted) throw error;
      // The engine wants a touch before it lets a page sound; a finger has touched it once it lets go.
      this.element.muted = true;
      this.set({ isSilenced: true });
      const touched = new AbortController();
      const unmute = () => {
        touched.abort();
        this.element.muted = this.source.muted;
        this.set({ isSilenced: false });
      };
      const options = { capture: true, signal: AbortSignal.any([touched.signal, this.over.signal]) };
      document.addEventListener('pointerup', unmute, options);
      document.addEventListener('keydown', unmute, options);
      await this.start();
    }
  }

  /** Lets the film stand still, or go on if it still should. */
  hold(reason: HoldReason, on: boolean): void {
    if (on === this.holds.has(reason) || this.disposed) return;
    if (on) this.holds.add(reason);
    else this.holds.delete(reason);
    if (!this.state.isWanted) return;
    if (this.element.ended) this.end();
    else this.apply().catch(() => {});
  }

  private followLifecycle(): void {
    const away = phone.lifecycle.value !== 'resumed' && phone.lifecycle.value !== 'inactive';
    setTimeout(() => this.hold('background', away));
  }

  private listen(): void {
    const { element } = this;
    const on = (names: string, listener: () => void) => {
      for (const name of names.split(' ')) element.addEventListener(name, listener, { signal: this.over.signal });
    };
    on('loadedmetadata durationchange resize', () => {
      const { duration, videoWidth: width, videoHeight: height } = element;
      this.set({ duration: Number.isFinite(duration) ? duration : 0, width, height });
    });
    on('loadeddata', () => {
      const { state } = this.state;
      this.set({ hasPicture: true, failures: 0, error: '' });
      if (state === 'loading' || state === 'error') this.show('ready');
      if (state === 'error' && this.state.isWanted) this.apply().catch(() => {});
    });
    on('playing', () => {
      if (!this.refilling) this.show('playing');
    });
    on('pause', () => {
      if (this.state.state !== 'loading' && this.state.state !== 'error' && !element.ended) this.show('paused');
    });
    on('waiting', () => {
      // On its way to the first picture a film has nothing to fill up again.
      if (this.state.state === 'loading') return;
      this.show('buffering');
      if (!element.seeking) this.refill();
    });
    on('timeupdate seeked', () => {
      // An element that is emptied goes back to 0; the film goes on where it was.
      const { state } = this.state;
      if (state !== 'loading' && state !== 'error') this.set({ position: element.currentTime });
    });
    on('progress timeupdate', () => this.set({ buffered: bufferedTo(this.element) }));
    on('ended', () => this.end());
    on('error', () => {
      // An element that was emptied on purpose reports that too.
      if (!element.error || !element.getAttribute('src')) return;
      const { code, MEDIA_ERR_NETWORK, MEDIA_ERR_SRC_NOT_SUPPORTED } = element.error;
      const { opening } = this;
      if (code === MEDIA_ERR_NETWORK) this.fail('network');
      else if (this.feed?.isStream) this.lose(code === MEDIA_ERR_SRC_NOT_SUPPORTED ? 'codec' : 'broken');
      else if (code !== MEDIA_ERR_SRC_NOT_SUPPORTED) this.fail('broken');
      else void faultOfFile(this.source.path).then((fault) => opening === this.opening && this.fail(fault));
    });
  }

  /** A finger that has drawn the film to its end may still go back. */
  private end(): void {
    if (this.holds.has('finger')) return;
    this.set({ isWanted: false });
    this.show('ended');
  }

  private show(state: VideoPlayerState): void {
    this.set({ state });
    WakelockOwner.set(this, this.isPlaying);
  }

  /** Stops the film's clock until enough of it has arrived, so that it does not stumble from picture to picture. */
  private refill(): void {
    // Over a piece that nobody gives the clock has to go on.
    if (this.refilling || !this.feed?.isStream || isBeforeGap(this.element)) return;
    this.refilling = true;
    this.element.playbackRate = 0;
    this.checkRefill();
  }

  private checkRefill(): void {
    if (!this.refilling) return;
    const { currentTime, duration } = this.element;
    const needed = Math.min(currentTime + this.source.buffer.afterRebuffer / 1000, duration - 0.1);
    if (bufferedTo(this.element) < needed && !isBeforeGap(this.element)) return;
    this.refilling = false;
    this.element.playbackRate = this.speed;
    if (!this.element.paused) this.show('playing');
  }

  /** Something did not arrive. While there is still film to show, nobody needs to know. */
  private meet(fault: VideoFault): void {
    const { patience = 0 } = this.source;
    const { element } = this;
    const goesOn = element.readyState >= element.HAVE_FUTURE_DATA && isBeforeGap(element);
    const isDry = !goesOn && bufferedTo(element) - element.currentTime < 1;
    if (isDry) this.drySince ??= Date.now();
    else this.drySince = undefined;
    const isPatient = fault === 'network' && this.state.hasPicture && Date.now() - this.drySince! < patience;
    clearTimeout(this.attempt);
    if (isDry && !isPatient) this.fail(fault);
    else this.attempt = setTimeout(() => this.feed?.again(), nextAttempt);
  }

  /**
   * An engine that chokes on one piece, or whose decoder dies, lets go of the whole film. It is opened again where it
   * was, with that piece from somebody else or without it.
   */
  private lose(fault: VideoFault): void {
    const { position } = this.state;
    if (Math.abs(position - this.lostAt) > newPlace) this.losses = 0;
    this.lostAt = position;
    if (++this.losses > mostLosses) this.fail(fault);
    else void this.open(position, this.feed?.giveBack(position));
  }

  private fail(fault: VideoFault): void {
    clearTimeout(this.attempt);
    this.feed?.end();
    this.feed = undefined;
    this.refilling = false;
    this.element.pause();
    const isNetwork = fault === 'network';
    const failures = isNetwork ? this.state.failures + 1 : 0;
    // The element has let go of what it showed.
    this.set({ state: 'error', error: faultTexts[fault], failures, hasPicture: false });
    WakelockOwner.release(this);
    leaveSound(this);
    if (isNetwork) this.tryLater();
  }

  /** Nobody has to ask again for what the network did not bring. */
  private tryLater(): void {
    this.attempt = setTimeout(() => {
      if (this.holds.size > 0) this.tryLater();
      else void this.reopen();
    }, nextAttempt);
  }
}
