import { navigator } from '@/core/router/navigator';
import { restoreScreen } from '@/core/services/device/screen';
import { UserSessionService } from '@/core/services/user_session_service';
import type { ValueNotifier } from '@/core/state/notifier';
import { parseOutsideLink } from '@/core/utils/outside_link';
import { GameRepository, GameRepositoryException, noEntry } from '@/data/repositories/game_repository';
import { type Game, type GamePromotion, PromotionJump } from '@/domain/models/game';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { GameMoney } from './game_money';
import { PlayedGames } from './played_games';
import { normalizePromotionUrl, resolvePromotionGame } from './promotion_links';

const say = (message: string) => ToastService.error(message);

interface PlayOptions {
  /** Only promotions that ask for a game outright offer to bring money along. */
  offersForPromotionsOnly?: boolean;
  /** Runs when the page that asks people to sign in has closed. */
  afterLogin?: () => void;
  /** Whether what starts the games can be seen. */
  isVisible?: ValueNotifier<boolean>;
}

/** The way from a tap into a game: signed in, with money if wanted, and once however often one taps. */
export class GamePlayFlow {
  private readonly repository = new GameRepository();
  private readonly money: GameMoney;
  private isStarting = false;

  constructor(private readonly options: PlayOptions = {}) {
    this.money = new GameMoney(options.isVisible);
  }

  /** What was tapped, while the service is asked about it. */
  get wanted(): GameMoney['wanted'] {
    return this.money.wanted;
  }

  readonly play = async (game: Game, offersTransfer = true, tapped: Game | GamePromotion = game): Promise<void> => {
    if (this.isStarting || !UserSessionService.checkLogin(this.options.afterLogin)) return;
    this.isStarting = true;
    // A page that is on its way would flash white before the dark game.
    void navigator.routes.prefetch('/game/play');
    try {
      const brought = offersTransfer ? await this.money.bring(game, tapped) : 0;
      if (brought !== undefined) await this.enter(game, brought > 0);
    } finally {
      this.isStarting = false;
    }
  };

  readonly open = async (promotion: GamePromotion): Promise<void> => {
    const { jump_type, url } = promotion;
    const isGame = jump_type === PromotionJump.game;
    if (url === '' && !isGame) return say('活动地址无效');
    if (jump_type === PromotionJump.outside) return openOutside(url);
    const isPage = jump_type === PromotionJump.inside;
    const game = isPage ? undefined : resolvePromotionGame(promotion, PlayedGames.listed);
    if (game) return this.play(game, isGame || !this.options.offersForPromotionsOnly, promotion);
    return isGame ? say('游戏参数无效') : openInside(url);
  };

  private async enter(game: Game, hasBrought: boolean): Promise<void> {
    let entry = game;
    if (game.platform_code.trim() !== '' && game.url.trim() !== '') {
      try {
        const url = await runWithLoading('正在进入游戏...', () => this.repository.fetchEnterUrl(game));
        entry = { ...game, url };
      } catch (error) {
        return sayNoEntry((error instanceof GameRepositoryException && error.message) || noEntry, hasBrought);
      }
    }
    PlayedGames.add(game);
    await navigator.push('/game/play', { game: entry });
    restoreScreen();
    // The next game waits for nobody.
    void UserSessionService.refreshUserInfo().catch(() => {});
  }
}

/** Nobody shall look for money that waits in front of a closed game. */
function sayNoEntry(reason: string, hasBrought: boolean): void {
  if (!hasBrought) {
    say(reason);
    return;
  }
  const action = { text: '去转回', run: () => void navigator.push('/my/moneyconvert') };
  ToastService.show(`${reason}。转入的余额还在游戏账户里`, { type: 'error', length: 'long', action });
}

async function openOutside(url: string): Promise<void> {
  const link = parseOutsideLink(normalizePromotionUrl(url));
  if (!link) say('外链地址无效');
  else if (!(await phone.openOutside(link.url))) say('无法打开外链');
}

async function openInside(url: string): Promise<void> {
  const link = normalizePromotionUrl(url);
  if (/^http/i.test(link)) return void navigator.push('/web', { url: link });
  const thread = /\/thread\/([^?#]+)/.exec(link)?.[1];
  if (thread) return void navigator.push('/thread', { thread_hash: thread });
  if (link === '' || !(await navigator.follow(link))) say('内链地址无效');
}
