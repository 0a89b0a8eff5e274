/*
 * Loads the lobby's data, keeps it as page state and turns taps into calls on the play flow. The
 * first load comes from onInit, which then waits a little before it warms the pictures. A refresh
 * calls loadDataList and keeps the old lobby in view, while startOver clears it first, as a retry
 * or a login needs. A load that ends well also updates the played games and the pictures in the
 * device's history, before the state that redraws the page is set. The two functions outside the
 * class are pure: they shape slides and news text for the widgets.
 */
import { reasonOf } from '@/core/errors/reason_of';
import { KxImagePreloader } from '@/core/foundation/kx_image_preloader';
import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { BasePageController } from '@/core/state/base_page_controller';
import type { ValueNotifier } from '@/core/state/notifier';
import { wait } from '@/core/utils/wait';
import { type GameHomeData, GameRepository } from '@/data/repositories/game_repository';
import type { Game, GamePromotion } from '@/domain/models/game';
import { ToastService } from '@/kit/toast/toast_service';
import { GamePlayFlow } from '../play_flow';
import { PlayedGames } from '../played_games';
import { resolvePromotionGame } from '../promotion_links';

interface LobbyState {
  /** Absent until the first load has ended well. */
  home: GameHomeData | undefined;
  failure: string;
  /** How many times the lobby was loaded; the slides start over each time. */
  loads: number;
}

export interface HeroSlide {
  promotion?: GamePromotion;
  game?: Game;
  image: string;
}

const firstPictures = 3;

export class GamePageController extends BasePageController<LobbyState> {
  readonly pageName = 'GamePage';
  readonly flow: GamePlayFlow;
  private readonly repository = new GameRepository();

  constructor(isVisible?: ValueNotifier<boolean>) {
    super({ home: undefined, failure: '', loads: 0 });
    // The arrow looks startOver up when the login ends, so a finished login empties the lobby and
    // loads it anew.
    this.flow = new GamePlayFlow({ isVisible, afterLogin: () => void this.startOver() });
  }

  protected override async onInit(): Promise<void> {
    await this.loadDataList();
    await wait(300);
    // Fewer than three games give a shorter list, and a first load that failed leaves home
    // undefined and gives an empty one.
    const pictures = this.state.home?.games.slice(0, firstPictures).map(({ image_url }) => image_url) ?? [];
    // Empty addresses and repeats are dropped: "a", "", "a" leaves just "a".
    void KxImagePreloader.preloadBatch([...new Set(pictures.filter((one) => one !== ''))]);
  }

  readonly startOver = (): Promise<void> => {
    // With home gone, a failing load is put into the state and not into a toast, so the page can
    // offer a retry.
    this.set({ home: undefined, failure: '' });
    return this.loadDataList();
  };

  async loadDataList(): Promise<void> {
    try {
      const home = await this.repository.fetchHomeData();
      PlayedGames.listed = home.games;
      // What the device remembers of a game is its id alone.
      LocalHistoryStore.gameHistoryList = LocalHistoryStore.gameHistoryList.map((played) => {
        // A game that is no longer listed keeps the picture stored with it.
        const image_url = home.games.find(({ id }) => id === played.game_id)?.image_url ?? played.image_url;
        return { ...played, image_url };
      });
      this.set({ home, failure: '', loads: this.state.loads + 1 });
    } catch (error) {
      const failure = `加载失败：${reasonOf(error)}`;
      // What is there stays there.
      if (this.state.home?.games.length) ToastService.error(failure);
      else this.set({ failure });
    }
  }

  playAgain(id: number): void {
    const game = this.state.home?.games.find((one) => one.id === id);
    if (game) void this.flow.play(game);
    else ToastService.show('该游戏已下架');
  }

  openSlide({ promotion, game }: HeroSlide): void {
    if (promotion) void this.flow.open(promotion);
    else if (game) void this.flow.play(game);
  }
}

/** One for each promotion; without any, the first game has the place. */
export function heroSlides({ promotions, games }: GameHomeData): HeroSlide[] {
  const [first] = games;
  if (promotions.length === 0) return first ? [{ game: first, image: first.image_url }] : [];
  return promotions.map((promotion) => {
    const game = resolvePromotionGame(promotion, games);
    // These are || and not ??, so an empty string passes on to the next picture. The result may
    // still be empty, which the slide must handle.
    const image = promotion.image_url_portrait || promotion.image_url || game?.image_url || '';
    return { promotion, game, image };
  });
}

interface Span {
  text: string;
  highlighted: boolean;
}

/** "a<r>b</r>c" with "b" highlighted; after a mark that is never closed the text is plain. */
export function rollSpans(text: string): Span[] {
  const spans: Span[] = [];
  let rest = text;
  for (;;) {
    const start = rest.indexOf('<r>');
    // The search begins at the opening mark, so a closing mark that stands before it is not taken
    // for its end.
    const end = rest.indexOf('</r>', start);
    if (start < 0) break;
    spans.push({ text: rest.slice(0, start), highlighted: false });
    rest = rest.slice(start + 3);
    if (end < 0) break;
    // For "a<r>b</r>c" start is 1 and end is 5. The rest is now "b</r>c", so the marked part is
    // slice(0, 1), "b", and the text behind the mark is slice(5), "c".
    spans.push({ text: rest.slice(0, end - start - 3), highlighted: true });
    rest = rest.slice(end - start + 1);
  }
  return [...spans, { text: rest, highlighted: false }].filter((span) => span.text !== '');
}
