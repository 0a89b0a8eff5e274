import { GameAPI } from '@/core/services/api/api_game';
import { UserSessionService } from '@/core/services/user_session_service';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import { rowsOf } from '@/core/utils/rows_of';
import { GamePlatform } from '@/domain/models/game';
import { fenOf } from '@/shared/money/money';

interface GameWalletsState {
  platforms: readonly GamePlatform[];
  isLoading: boolean;
  /** The platform whose wallet is shown; its code is empty when there is none. */
  selected: GamePlatform;
  /** In fen: what can be taken back, and what lies in the games. */
  money: 'asking' | 'failed' | { transferable: number; inGame: number };
}

/** What the person has at the game platforms, one of which is looked at. */
export class GameWallets extends Store<GameWalletsState> {
  private readonly questions = new Questions();

  constructor(selected: GamePlatform = GamePlatform.empty) {
    super({ platforms: [], isLoading: false, selected, money: 'asking' });
  }

  /** In fen; 0 while nobody knows. */
  get transferable(): number {
    const { money } = this.state;
    return typeof money === 'object' ? money.transferable : 0;
  }

  async load(): Promise<void> {
    this.set({ isLoading: true });
    const { code, data } = await GameAPI.getPlatformList();
    if (code === 1) {
      const platforms = rowsOf(data?.list, GamePlatform.fromJson, '游戏平台');
      const { platform_code } = this.state.selected;
      const selected = platforms.find((one) => one.platform_code === platform_code) ?? platforms[0];
      this.set({ platforms, ...(selected && { selected }) });
    }
    this.set({ isLoading: false });
    await this.refresh();
  }

  select(selected: GamePlatform): void {
    if (selected.platform_code === this.state.selected.platform_code) return;
    this.set({ selected });
    void this.askAgain();
  }

  async askAgain(): Promise<void> {
    // An answer about the platform before says nothing about this one.
    this.questions.outdate();
    this.set({ money: 'asking' });
    await this.refresh();
  }

  /** Both sides: the wallet of this account and the one at the platform. */
  async refresh(): Promise<void> {
    const counts = this.questions.ask();
    const { platform_code } = this.state.selected;
    const [answer] = await Promise.all([
      platform_code === '' ? undefined : GameAPI.getBalance(platform_code),
      UserSessionService.refreshUserInfo(),
    ]);
    if (!counts()) return;
    const transferable = fenOf(answer?.data?.transferable ?? '0');
    const inGame = fenOf(answer?.data?.balance ?? '0');
    const isKnown = answer?.code === 1 && transferable !== undefined && inGame !== undefined;
    this.set({ money: isKnown ? { transferable, inGame } : 'failed' });
  }
}
