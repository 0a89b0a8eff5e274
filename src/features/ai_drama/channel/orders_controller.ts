/*
 * Turns a channel's modules into orders, each with its own paged list of dramas. Loading walks the
 * pages of modules, keeps one module for each type, and shows the result as tabs. An order is
 * known by its module's type, which stays when the service changes the module's id. Each list
 * looks up the current id when it asks, and a refresh of a list also renews the modules.
 */
import { AiDramaApiRepository } from '@/core/services/api/api_ai_drama';
import { Store } from '@/core/state/notifier';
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

/** By their module's type. */
const testIds: Readonly<Record<number, string>> = {
  1: 'ai_drama_channel_recommended',
  2: 'ai_drama_channel_hot',
  3: 'ai_drama_channel_latest',
};

/** Further pages can hold nothing but what a channel has no use for. */
const mostPages = 10;

/** A channel that is one list of dramas, in the orders that the service offers. */
export class OrdersController extends Store<OrdersState> {
  readonly position = new TabPosition();
  /** The module behind each order. The service may put another one in its place at any time. */
  private modules = new Map<number, AiDramaModule>();
  /**
   * Kept by type until dispose, so an order that disappears and comes back finds its list as it
   * was.
   */
  private readonly lists = new Map<number, DramaOrder['list']>();

  constructor(
    private readonly channel: AiDramaChannel,
    private readonly onResolved: (channel: AiDramaChannel) => void,
  ) {
    super({ orders: undefined, error: '' });
  }

  readonly load = async (): Promise<void> => {
    this.set({ error: '' });
    const failure = await this.renew();
    // A failure is told only if there are no orders to show; otherwise those stay.
    if (failure !== undefined && !this.state.orders?.length) this.set({ error: `加载失败：${failure}` });
  };

  override dispose(): void {
    for (const list of this.lists.values()) list.dispose();
    this.position.dispose();
    super.dispose();
  }

  /** Learns the channel's modules; answers why that failed. */
  private async renew(): Promise<string | undefined> {
    const modules = new Map<number, AiDramaModule>();
    for (let page = 1; page <= mostPages; page++) {
      const answer = await fetchModules(this.channel.id, page);
      if (this.disposed) return undefined;
      if ('failure' in answer) return answer.failure;
      // Under another id the channel is handed to the owner and the walk ends, with neither the
      // modules nor the orders changed by this page.
      if (answer.channel && answer.channel.id !== this.channel.id) {
        this.onResolved(answer.channel);
        return undefined;
      }
      // The first module of a type wins. A later one of that type is skipped, on this page or on a
      // further one.
      for (const module of answer.modules.filter(AiDramaModule.isSystem))
        if (!modules.has(module.moduleType)) modules.set(module.moduleType, module);
      // Nobody waits for those that may follow.
      if (!this.state.orders && modules.size > 0) {
        // Set before show, because the lists read their ids from here as soon as they are asked to
        // load.
        this.modules = modules;
        this.show([...modules.values()]);
      }
      if (!answer.hasMore || answer.modules.length === 0) break;
    }
    // Once orders are shown, the map is replaced only after the whole walk, so a failure on page 2
    // leaves the old ids in use.
    this.modules = modules;
    this.show([...modules.values()]);
    return undefined;
  }

  /** The chosen order stays chosen. */
  private show(modules: readonly AiDramaModule[]): void {
    const { orders: before = [] } = this.state;
    // Type and label are compared place by place, but not the id: a new id alone needs no new
    // tabs. The lengths are compared too, since every looks only at the new modules.
    const isSame = before.length === modules.length && modules.every(isShownBy(before));
    if (isSame && this.state.orders) return;
    // Read before the orders are replaced, as the index belongs to the old ones.
    const chosen = before[this.position.index.value]?.id;
    const orders = modules.map(({ moduleType: id, name: label }) => ({
      id,
      label,
      testId: testIds[id],
      list: this.listOf(id),
    }));
    // If types 1 and 2 become 3 and 1 while 1 is chosen, the place is 1 and the position moves
    // there. If the chosen type is gone, -1 is raised to 0.
    const place = orders.findIndex(({ id }) => id === chosen);
    this.set({ orders });
    this.position.index.value = Math.max(0, place);
    this.position.follow(Math.max(0, place));
  }

  private listOf(order: number): DramaOrder['list'] {
    let list = this.lists.get(order);
    if (!list) {
      let isNew = true;
      // Looks up the id at each call, so a renewed module is used without building a new list.
      const ask = (page: number) =>
        AiDramaApiRepository.getModuleDramas(this.modules.get(order)?.id ?? 0, page, this.channel.id, true);
      list = pagesOfDramas(async (page) => {
        // Further pages and the very first request go straight to the dramas; only a later request
        // for page 1, a refresh, checks the modules as well.
        if (page > 1 || isNew) {
          isNew = false;
          return ask(page);
        }
        const known = this.modules.get(order)?.id;
        // Asked side by side, so a refresh with unchanged modules costs no extra wait.
        const [answer] = await Promise.all([ask(page), this.renew()]);
        // If the id went from 17 to 902 meanwhile, the answer belongs to 17 and is dropped for a
        // new request.
        return this.modules.get(order)?.id === known ? answer : ask(page);
      });
      this.lists.set(order, list);
    }
    return list;
  }
}

/**
 * Takes the orders first, so that what it returns fits every, which passes a module and its place.
 */
const isShownBy =
  (orders: readonly DramaOrder[]) =>
  ({ moduleType, name }: AiDramaModule, at: number): boolean =>
    orders[at]?.id === moduleType && orders[at].label === name;
