import { Store } from '@/core/state/notifier';
import { AiDramaApiRepository } from '@/data/repositories/ai_drama_api_repository';
import { type AiDramaChannel, AiDramaModule } from '@/domain/models/ai_drama/channel';
import { TabPosition } from '@/kit/tabs/tab_position';
import { pagesOfDramas } from '@/shared/dramas/drama_pages';
import { fetchModules } from './channel_modules';
import type { DramaOrder } from './ordered_dramas';

interface OrdersState {
  /** Undefined until they are known. */
  orders: readonly DramaOrder[] | undefined;
  error: string;
}

/** Further pages can hold nothing but what a channel has no use for. */
const mostPages = 10;

/** A channel that is one list of dramas, in the orders that the service offers. */
export class OrdersController extends Store<OrdersState> {
  readonly position = new TabPosition();

  constructor(
    private readonly channel: AiDramaChannel,
    private readonly onResolved: (channel: AiDramaChannel) => void,
  ) {
    super({ orders: undefined, error: '' });
  }

  readonly load = async (): Promise<void> => {
    this.set({ error: '' });
    const orders = new Map<number, DramaOrder>();
    for (let page = 1; page <= mostPages; page++) {
      const answer = await fetchModules(this.channel.id, page);
      if (this.disposed) return;
      if ('failure' in answer) return this.set({ error: `加载失败：${answer.failure}` });
      if (answer.channel && answer.channel.id !== this.channel.id) return this.onResolved(answer.channel);
      for (const module of answer.modules.filter(AiDramaModule.isSystem))
        if (!orders.has(module.moduleType)) orders.set(module.moduleType, this.orderOf(module));
      if (!answer.hasMore || answer.modules.length === 0) break;
    }
    this.set({ orders: [...orders.values()] });
  };

  override dispose(): void {
    for (const { list } of this.state.orders ?? []) list.dispose();
    this.position.dispose();
    super.dispose();
  }

  private orderOf({ id, name }: AiDramaModule): DramaOrder {
    const list = pagesOfDramas((page) => AiDramaApiRepository.getModuleDramas(id, page, this.channel.id, true));
    return { id, label: name, list };
  }
}
