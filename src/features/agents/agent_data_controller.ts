/*
 * Fetches the agent's figures and keeps either them or a failure text for the page to show.
 */
import { IncomeAPI } from '@/core/services/api/api_income';
import { Store } from '@/core/state/notifier';
import { Recommend } from '@/domain/models/agent';

interface AgentState {
  figures: Recommend | undefined;
  failure: string;
}

export class AgentDataController extends Store<AgentState> {
  constructor() {
    super({ figures: undefined, failure: '' });
  }

  load = async (): Promise<void> => {
    this.set({ failure: '' });
    const { code, data, error } = await IncomeAPI.getMy();
    // `Recommend.fromJson` throws on a malformed field; the catch turns that into a failure text.
    try {
      if (code === 1) this.set({ figures: Recommend.fromJson(data) });
      else this.fail(error);
    } catch {
      this.fail('返回内容异常');
    }
  };

  private fail(reason: string | undefined): void {
    // Dropping the figures makes a later retry start from the loading state.
    this.set({ figures: undefined, failure: `加载失败：${reason || '未知原因'}` });
  }
}
