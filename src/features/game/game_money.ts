/*
 * Offers to move money from the wallet to a game's platform before the game starts. `bring` first
 * rules out the cases without an offer, then looks up the platform's name, shows the prompt and
 * pays. Its answer steers the caller: 0 means start without new money, a larger number is the sum
 * moved, and undefined means do not start.
 */
import { withReason } from '@/core/errors/reason_of';
import { Errand } from '@/core/router/errand';
import { GameAPI } from '@/core/services/api/api_game';
import { BlocObj } from '@/core/state/bloc_obj';
import { ValueNotifier } from '@/core/state/notifier';
import { LocalStorage } from '@/core/storage/local_storage';
import { rowsOf } from '@/core/utils/rows_of';
import { type Game, GamePlatform, type GamePromotion } from '@/domain/models/game';
import { ToastService } from '@/kit/toast/toast_service';
import { phone } from '@/platform/phone';
import { payOnce } from '@/shared/paying/pay_once';
import { showGameTransferPrompt } from './transfer_prompt';

/** Money from the wallet, for the platform that a game belongs to. */
export class GameMoney {
  /** What was tapped, while the service is asked about it. */
  readonly wanted = new ValueNotifier<Game | GamePromotion | undefined>(undefined);
  /**
   * Names by platform code, both trimmed, kept as long as this object lives so that the list need
   * not be fetched for every game.
   */
  private readonly platforms = new Map<string, string>();
  private readonly errand: Errand;

  constructor(isVisible?: ValueNotifier<boolean>) {
    this.errand = new Errand(isVisible);
  }

  /** Offers to take some along. Answers how much went, in fen; undefined when the game is not to start. */
  async bring(game: Game, tapped: Game | GamePromotion): Promise<number | undefined> {
    const code = game.platform_code.trim();
    const { balance = 0, id = 0 } = BlocObj.user.currentUser ?? {};
    // Without a platform or a balance there is nothing to offer, and the game may start. A user
    // who is not known counts as having a balance of 0.
    if (code === '' || balance <= 0) return 0;
    const skipKey = `game_transfer_prompt_skip_date_${id}`;
    const day = new Date(phone.now());
    // Month and day have no leading zeros. That does no harm, as the text is only compared for
    // equality with one made the same way.
    const today = `${day.getFullYear()}-${day.getMonth() + 1}-${day.getDate()}`;
    // The key holds the user's id, so one account's wish does not silence the prompt for another.
    // A failed read counts as no wish, and the prompt is shown.
    if ((await LocalStorage.get(skipKey).catch(() => null)) === today) return 0;
    this.wanted.value = tapped;
    const name = await this.errand
      .ask(() => this.platformName(code))
      .finally(() => {
        this.wanted.value = undefined;
      });
    // No name means that the errand brought no answer, so the game does not start. This differs
    // from an unknown platform, which gets its code as the name.
    if (name === undefined) return undefined;
    const result = await showGameTransferPrompt(name, balance);
    if (!result) return undefined;
    // Saved before paying, so the wish holds for today even if the transfer fails. A failed save
    // only means being asked again.
    if (result.skipToday) await LocalStorage.save(skipKey, today).catch(() => false);
    return result.amount === 0 ? 0 : transfer(code, result.amount);
  }

  private async platformName(code: string): Promise<string> {
    // A code that the list does not contain is never cached, so it causes a new request each time.
    if (!this.platforms.has(code)) {
      const { data } = await GameAPI.getPlatformList();
      for (const platform of rowsOf(data?.list, GamePlatform.fromJson, '游戏平台')) {
        const [key, name] = [platform.platform_code.trim(), platform.name.trim()];
        if (key !== '' && name !== '') this.platforms.set(key, name);
      }
    }
    return this.platforms.get(code) ?? code;
  }
}

async function transfer(platform: string, sum: number): Promise<number | undefined> {
  const payment = await payOnce({ kind: 'into game', sum, platform }, { loading: '正在转入...' });
  if (payment?.state === 'done') {
    ToastService.show('转入成功，正在进入游戏');
    return sum;
  }
  // No payment at all ends without a message here; one that is not done shows its reason. Both
  // keep the game from starting.
  if (payment) ToastService.error(withReason('转入失败', payment.reason));
  return undefined;
}
