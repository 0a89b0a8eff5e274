import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { Questions } from '@/core/state/questions';
import { appLog } from '@/core/utils/log_service';
import { CompanionRepository } from '@/data/repositories/companion_repository';
import { AIAccessInfo, type AIMonthCardPlan } from '@/domain/models/companion';

interface AccessState {
  access: AIAccessInfo;
  plans: readonly AIMonthCardPlan[];
  /** Until the service has been heard for the first time. */
  loading: boolean;
  /** It was asked in vain, and nothing is known from before. */
  failed: boolean;
}

/** Whether this person may talk with the companions, as every card that shows it has it from here. */
class AIAccessStore extends Store<AccessState> {
  private readonly questions = new Questions();
  private viewer = 0;

  constructor() {
    super({ access: AIAccessInfo.empty, plans: [], loading: true, failed: false });
  }

  /** False when the service does not tell; what is known then stays. */
  async refresh(): Promise<boolean> {
    if (this.viewer !== BlocObj.user.userId) {
      // A visitor's rights say nothing of whoever has signed in.
      this.questions.outdate();
      this.set({ access: AIAccessInfo.empty, loading: true });
    }
    this.viewer = BlocObj.user.userId;
    if (this.state.failed) this.set({ loading: true, failed: false });
    const counts = this.questions.ask();
    const bundle = await CompanionRepository.access().catch((error: unknown) => appLog(`[AI] 权益无法读取: ${error}`));
    if (counts()) this.set({ ...bundle, loading: false, failed: !bundle && this.state.loading });
    return bundle !== undefined;
  }

  /** A trial has begun or a month card was bought. */
  granted(access: AIAccessInfo): void {
    this.questions.outdate();
    this.set({ access, loading: false, failed: false });
  }
}

export const aiAccess = new AIAccessStore();
