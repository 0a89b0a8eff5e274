import { LocalHistoryStore } from '@/core/globals/local_history_store';
import { Errand } from '@/core/router/errand';
import { navigator } from '@/core/router/navigator';
import { GameAPI } from '@/core/services/api/api_game';
import { restoreScreen } from '@/core/services/device/screen';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { ValueNotifier } from '@/core/state/notifier';
import { LocalStorage } from '@/core/storage/local_storage';
import { appLog } from '@/core/utils/log_service';
import { parseOutsideLink } from '@/core/utils/outside_link';
import { rowsOf } from '@/core/utils/rows_of';
import { GameRepository, GameRepositoryException, noEntry } from '@/data/repositories/game_repository';
import { Game, GameHistory, GamePlatform, type GamePromotion } from '@/domain/models/game';
import { looseInt } from '@/domain/parse';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { payOnce } from '@/shared/paying/pay_once';
import { showGameTransferPrompt } from './transfer_prompt';

const say = (message: string) => ToastService.error(message);

/** Only games of the lobby are known by an id under which they can be found again. */
let listed: readonly Game[] = [];
export const rememberListedGames = (games: readonly Game[]): void => {
  listed = games;
};

const isSame = (a: Game, b: Game) => a.platform_code.trim() === b.platform_code.trim() && a.url.trim() === b.url.trim();

function saveGameHistory(game: Game): void {
  const known = game.id > 0 ? game : listed.find((one) => isSame(one, game));
  if (!known) return;
  const others = LocalHistoryStore.gameHistoryList.filter(({ game_id }) => game_id !== known.id);
  const played: GameHistory = { game_id: known.id, image_url: known.image_url, date: phone.now() };
  LocalHistoryStore.gameHistoryList = [played, ...others].sort((a, b) => b.date - a.date);
  const kept = JSON.stringify(LocalHistoryStore.gameHistoryList.map(GameHistory.toJson));
  LocalStorage.save('game_history', kept).catch((error) => appLog(`游戏记录保存失败：${error}`));
}

/** A link as people write it; text without a dot or slash is the name of a page. */
function normalizePromotionUrl(text: string): string {
  const link = text.trim();
  if (link === '' || /^(https?:\/\/|\/)/i.test(link)) return link;
  return link.startsWith('www.') || link.includes('.') ? `https://${link}` : link;
}

/** The id of a game that a link names. */
function gameIdIn(link: string): number | null {
  if (link === '') return null;
  const query = new URL(URL.canParse(link, 'http://x') ? link : '/', 'http://x').searchParams;
  for (const key of ['game', 'game_id', 'id']) {
    const id = query.has(key) ? looseInt(query.get(key)) : null;
    if (id !== null) return id;
  }
  const [, digits] = /game=(\d+)/.exec(link) ?? /\/game(?:\/play)?\/(\d+)$/.exec(link) ?? [];
  return digits === undefined ? null : Number(digits);
}

function gameOfCodes(promotion: GamePromotion): Game | undefined {
  const [url, platform_code] = [promotion.game_code.trim(), promotion.platform_code.trim()];
  if (url === '' || platform_code === '') return undefined;
  const { name, description, image_url } = promotion;
  return { ...Game.empty, name, description, image_url, platform_code, url };
}

/** The game that a promotion is about, out of those of the lobby unless it carries its codes. */
export function resolvePromotionGame(promotion: GamePromotion, games: readonly Game[] = listed): Game | undefined {
  const game = gameOfCodes(promotion);
  if (game || promotion.jump_type === 3) return game;
  const link = promotion.url.trim();
  const id = gameIdIn(link);
  return games.find((one) => one.id === id || (link !== '' && one.url.trim() === link));
}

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
  private readonly platforms = new Map<string, string>();
  private isStarting = false;
  /** What was tapped, while the service is asked about it. */
  readonly wanted = new ValueNotifier<Game | GamePromotion | undefined>(undefined);
  private readonly errand: Errand;
  /** Money went to the platform on the way in. */
  private hasBrought = false;

  constructor(private readonly options: PlayOptions = {}) {
    this.errand = new Errand(options.isVisible);
  }

  readonly play = async (game: Game, offersTransfer = true, tapped: Game | GamePromotion = game): Promise<void> => {
    if (this.isStarting || !UserSessionService.checkLogin(this.options.afterLogin)) return;
    this.isStarting = true;
    this.hasBrought = false;
    // A page that is on its way would flash white before the dark game.
    void navigator.routes.prefetch('/game/play');
    try {
      if (!offersTransfer || (await this.bringMoney(game, tapped))) await this.enter(game);
    } finally {
      this.isStarting = false;
    }
  };

  readonly open = async (promotion: GamePromotion): Promise<void> => {
    const { jump_type, url } = promotion;
    if (jump_type === 3) {
      const game = gameOfCodes(promotion);
      return game ? this.play(game, true, promotion) : say('游戏参数无效');
    }
    if (url === '') return say('活动地址无效');
    if (jump_type === 1) return this.openOutside(url);
    const game = jump_type === 2 ? undefined : resolvePromotionGame(promotion);
    return game ? this.play(game, !this.options.offersForPromotionsOnly, promotion) : this.openInside(url);
  };

  private async openOutside(url: string): Promise<void> {
    const link = parseOutsideLink(normalizePromotionUrl(url));
    if (!link) say('外链地址无效');
    else if (!(await phone.openOutside(link.url))) say('无法打开外链');
  }

  private async openInside(url: string): Promise<void> {
    const link = normalizePromotionUrl(url);
    if (/^http/i.test(link)) return void navigator.push('/web', { url: link });
    const thread = /\/thread\/([^?#]+)/.exec(link)?.[1];
    if (thread) return void navigator.push('/thread', { thread_hash: thread });
    if (link === '' || !(await navigator.follow(link))) say('内链地址无效');
  }

  /** Offers to move money to the game's platform; false when the game is not to start. */
  private async bringMoney(game: Game, tapped: Game | GamePromotion): Promise<boolean> {
    const code = game.platform_code.trim();
    const { balance = 0, id = 0 } = BlocObj.user.currentUser ?? {};
    if (code === '' || balance <= 0) return true;
    const skipKey = `game_transfer_prompt_skip_date_${id}`;
    const day = new Date(phone.now());
    const today = `${day.getFullYear()}-${day.getMonth() + 1}-${day.getDate()}`;
    if ((await LocalStorage.get(skipKey).catch(() => null)) === today) return true;
    this.wanted.value = tapped;
    const name = await this.errand
      .ask(() => this.platformName(code))
      .finally(() => {
        this.wanted.value = undefined;
      });
    if (name === undefined) return false;
    const result = await showGameTransferPrompt(name, balance);
    if (!result) return false;
    if (result.skipToday) await LocalStorage.save(skipKey, today).catch(() => false);
    return result.amount === 0 || this.transfer(code, result.amount);
  }

  private async platformName(code: string): Promise<string> {
    if (!this.platforms.has(code)) {
      const { data } = await GameAPI.getPlatformList();
      for (const platform of rowsOf(data?.list, GamePlatform.fromJson, '游戏平台')) {
        const [key, name] = [platform.platform_code.trim(), platform.name.trim()];
        if (key !== '' && name !== '') this.platforms.set(key, name);
      }
    }
    return this.platforms.get(code) ?? code;
  }

  private async transfer(code: string, amount: number): Promise<boolean> {
    const payment = await payOnce({ kind: 'into game', sum: amount, platform: code }, { loading: '正在转入...' });
    if (payment?.state === 'done') {
      this.hasBrought = true;
      ToastService.show('转入成功，正在进入游戏');
      return true;
    }
    if (payment) say(`转入失败，${payment.reason}`);
    return false;
  }

  private async enter(game: Game): Promise<void> {
    let entry = game;
    if (game.platform_code.trim() !== '' && game.url.trim() !== '') {
      try {
        const url = await runWithLoading('正在进入游戏...', () => this.repository.fetchEnterUrl(game));
        entry = { ...game, url };
      } catch (error) {
        return this.sayNoEntry((error instanceof GameRepositoryException && error.message) || noEntry);
      }
    }
    saveGameHistory(game);
    await navigator.push('/game/play', { game: entry });
    restoreScreen();
    // The next game waits for nobody.
    void UserSessionService.refreshUserInfo().catch(() => {});
  }

  /** Nobody shall look for money that waits in front of a closed game. */
  private sayNoEntry(reason: string): void {
    if (!this.hasBrought) {
      say(reason);
      return;
    }
    const action = { text: '去转回', run: () => void navigator.push('/my/moneyconvert') };
    ToastService.show(`${reason}。转入的余额还在游戏账户里`, { type: 'error', length: 'long', action });
  }
}
