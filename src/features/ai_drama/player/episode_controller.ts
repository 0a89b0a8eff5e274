import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { once, Store } from '@/core/state/notifier';
import { noAnswer } from '@/domain/api_answer';
import { AiDramaApiException, AiDramaPlayInfo } from '@/domain/models/ai_drama/answers';
import { AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import type { ColumnFilm } from '@/shared/player/column/film_column';
import { FilmController } from '@/shared/player/column/film_controller';
import { AiDramaPlaybackPrefs } from './sheets/playback_speed';

interface EpisodeState {
  /** There once its film is known: of open episodes the drama's detail names it. */
  film: FilmController | undefined;
  /** Somebody has paused it before its film was known. */
  isPaused: boolean;
  /** The service does not let this viewer watch it. */
  isLocked: boolean;
  /** Why it does not play. */
  error: string;
  /** How often somebody has come to it: an offer is as old as the visit. */
  visits: number;
}

interface EpisodeOptions {
  /** Seconds at which it begins. */
  startPosition: number;
  onEnded: () => void;
}

const nextQuestion = 5_000;

/**
 * One episode. Whether it plays is for the service to say, each time that somebody comes to it; a film that was open
 * a moment ago does not wait for that word.
 */
export class EpisodeController extends Store<EpisodeState> implements ColumnFilm {
  private isActive = false;
  /** The question that counts; undefined while nobody has come to the episode. */
  private question: object | undefined;
  private again: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly dramaId: number,
    /** The newest record of it. */
    public episode: AiDramaEpisode,
    private readonly options: EpisodeOptions,
  ) {
    super({ film: undefined, isPaused: false, isLocked: false, error: '', visits: 0 });
  }

  prepare(): void {
    this.takeKnownFilm();
    this.state.film?.prepare();
  }

  onSettled(act: () => void): void {
    const isKnown = () => {
      const { film, isLocked, error } = this.state;
      // Whoever has come to it waits for the service's word.
      return film !== undefined || isLocked || error !== '' || !this.question;
    };
    once(this, isKnown, () => (this.state.film ? this.state.film.onSettled(act) : act()));
  }

  setActive(isActive: boolean): void {
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    if (isActive && !this.question) {
      // It may have been paid for since. What is still for sale stays so until the service has answered.
      const isLocked = this.state.isLocked && AiDramaEpisode.isPriced(this.episode);
      this.set({ error: '', isLocked, visits: this.state.visits + 1 });
      this.takeKnownFilm();
      void this.ask();
    }
    this.state.film?.setActive(isActive);
  }

  leave(): void {
    this.setActive(false);
    this.question = undefined;
    clearTimeout(this.again);
    this.set({ isPaused: false });
    this.state.film?.leave();
  }

  release(): void {
    this.state.film?.release();
  }

  glimpse(isInSight: boolean): void {
    this.state.film?.glimpse(isInSight);
  }

  readonly toggle = (): void => {
    if (this.state.film) this.state.film.toggle();
    else this.set({ isPaused: !this.state.isPaused });
  };

  /** Asks the service anew, after a failure or a purchase. */
  readonly retry = (): void => {
    this.set({ isLocked: false, error: '' });
    void this.ask();
  };

  /** What is locked may have been bought elsewhere. The offer stands until the service has answered. */
  lookAgain(): void {
    if (this.state.isLocked) void this.ask();
  }

  /** Where the viewer is; 0 at the end of the film. */
  get position(): number {
    const { film } = this.state.film ?? {};
    return !film || film.state.player?.state === 'ended' ? 0 : film.position;
  }

  override dispose(): void {
    clearTimeout(this.again);
    this.question = undefined;
    this.state.film?.dispose();
    super.dispose();
  }

  private takeKnownFilm(): void {
    const { hash } = this.episode;
    if (hash !== '' && !this.state.film && !AiDramaEpisode.isPriced(this.episode)) this.take(hash);
  }

  private take(hash: string): void {
    const { startPosition, onEnded } = this.options;
    const { isPaused } = this.state;
    const film = new FilmController(
      { hash },
      { startPosition, onEnded, looping: false, isPaused, speed: AiDramaPlaybackPrefs.speed },
    );
    this.set({ film, isPaused: false });
  }

  private drop(): void {
    const { film } = this.state;
    this.set({ film: undefined });
    film?.dispose();
  }

  private async ask(): Promise<void> {
    const question = {};
    this.question = question;
    clearTimeout(this.again);
    const answer = await AiDramaApiRepository.playEpisode(this.dramaId, this.episode.id);
    if (question !== this.question) return;
    // Without a network a film that is at hand plays on, and what was locked stays locked.
    if (answer.code === noAnswer && (this.state.film || this.state.isLocked)) {
      this.again = setTimeout(() => void this.ask(), nextQuestion);
      return;
    }
    try {
      this.follow(AiDramaPlayInfo.fromResponse(answer));
    } catch (failure) {
      if (!(failure instanceof AiDramaApiException)) throw failure;
      this.drop();
      this.set({ error: `播放失败：${failure.error}` });
    }
  }

  private follow({ episode, locked, hash }: AiDramaPlayInfo): void {
    if (episode.id !== this.episode.id) throw new AiDramaApiException(noAnswer, '播放信息与当前剧集不一致');
    const { film } = this.state;
    if (film && (locked || film.hash !== hash)) this.drop();
    this.set({ isLocked: locked, error: '', isPaused: !locked && this.state.isPaused });
    if (locked) return;
    if (!this.state.film) this.take(hash);
    this.state.film?.setActive(this.isActive);
  }
}
