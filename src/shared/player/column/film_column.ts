import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';

/** What stands at one place of a column. */
export interface ColumnFilm {
  /** Has the first picture ready, so that the film can begin at once. */
  prepare(): void;
  /** An active film is the chosen one of a column that is seen. */
  setActive(isActive: boolean): void;
  /** The person has gone on to another one. */
  leave(): void;
  /** A finger draws it into sight, or has let it go again. */
  glimpse?(isInSight: boolean): void;
  /** Lets go of the player. */
  release(): void;
  /** Acts once the first picture is there, or is known not to come for now. */
  onSettled(act: () => void): void;
}

interface FilmColumnOptions<F> {
  /** What stands there; undefined where no film does. */
  at: (index: number) => F | undefined;
  /** Fetches something of those that come after the next one. */
  lookAhead?: (index: number) => void;
}

/** Nothing is prepared or let go of while a swipe is on its way. */
const afterSwipe = 260;

let columns = 0;

/** Full-screen films one below the other: one plays, its neighbours are ready, the others have no players. */
export class FilmColumn<F extends ColumnFilm> {
  private readonly scope = `film_column_${++columns}`;
  /** Those that may have a player. */
  private readonly touched = new Set<F>();
  private index = 0;
  private isVisible = false;
  private aimed: F | undefined;
  private swipe: ReturnType<typeof setTimeout> | undefined;
  /** What is prepared one after the other, until somebody moves on. */
  private round = {};

  constructor(private readonly options: FilmColumnOptions<F>) {}

  get chosen(): F | undefined {
    return this.options.at(this.index);
  }

  /** Goes on from here with films that are new, or that have become more. */
  show(index: number): void {
    this.index = index;
    this.chosen?.setActive(this.isVisible);
    this.keepReady();
  }

  choose(index: number): void {
    this.chosen?.leave();
    this.show(index);
    this.aim(0);
  }

  /** The finger draws this neighbour into sight; 0 when it lets go. */
  readonly aim = (way: -1 | 0 | 1): void => {
    const aimed = way === 0 || !this.isVisible ? undefined : this.options.at(this.index + way);
    if (aimed === this.aimed) return;
    this.aimed?.glimpse?.(false);
    this.aimed = aimed;
    aimed?.glimpse?.(true);
  };

  /** A column that nobody sees keeps its one film, standing still, and nothing else. */
  setVisible(isVisible: boolean): void {
    if (isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    SmartVideoPreloadService.instance.setScopeVisible(this.scope, isVisible);
    VideoSegmentPreloader.instance.setScopeVisible(this.scope, isVisible);
    this.show(this.index);
  }

  /** Its owner disposes of the films. */
  end(): void {
    this.setVisible(false);
    clearTimeout(this.swipe);
  }

  /** Once the swipe is over: the neighbours are ready, everything further away has let go of its player. */
  private keepReady(): void {
    clearTimeout(this.swipe);
    this.round = {};
    // Whoever flicks through many never rests: the players left behind would gather.
    this.releaseBeyond(2);
    this.swipe = setTimeout(() => {
      this.releaseBeyond(this.isVisible ? 1 : 0);
      if (this.isVisible) this.after(this.chosen, () => this.prepareNeighbours());
    }, afterSwipe);
  }

  /** Only films at most so many places from the chosen one keep their players. */
  private releaseBeyond(distance: number): void {
    const places = Array.from({ length: 2 * distance + 1 }, (_, at) => this.index - distance + at);
    const kept = new Set(places.map((place) => this.options.at(place)));
    if (this.chosen) this.touched.add(this.chosen);
    for (const film of this.touched) {
      if (kept.has(film)) continue;
      this.touched.delete(film);
      film.release();
    }
  }

  /** The line belongs to one film until its first picture is there. */
  private after(film: F | undefined, act: () => void): void {
    const { round } = this;
    const goOn = () => {
      if (round === this.round) act();
    };
    if (film) film.onSettled(goOn);
    else goOn();
  }

  /** The next film comes before everything else that may be wanted. */
  private prepareNeighbours(): void {
    this.after(this.prepare(this.index + 1), () => {
      this.prepare(this.index - 1);
      this.options.lookAhead?.(this.index);
    });
  }

  private prepare(index: number): F | undefined {
    const film = this.options.at(index);
    if (film) this.touched.add(film);
    film?.prepare();
    return film;
  }
}
