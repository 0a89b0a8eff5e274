/*
 * Shows a channel as tabs of ordered dramas, or whatever stands for them while they load, fail or
 * are empty. Loading starts when the view appears, and the retry of the error and the tap on the
 * empty view use the same method.
 */
import { useEffect } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { AiDramaRefreshEvent } from '@/core/foundation/events';
import { useVisibilityNotifier } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { AiDramaChannel } from '@/domain/models/ai_drama/channel';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { OrderedDramas, OrderedDramasSoon } from './ordered_dramas';
import { OrdersController } from './orders_controller';

interface OrdersViewProps {
  channel: AiDramaChannel;
  /** The service knows the channel under another id. */
  onResolved: (channel: AiDramaChannel) => void;
}

/** The dramas of one channel: recommended, hottest or newest first. */
export function OrdersView({ channel, onResolved }: OrdersViewProps) {
  const controller = useOwned(() => new OrdersController(channel, onResolved));
  const visible = useVisibilityNotifier();
  useEffect(() => {
    void controller.load();
    // A list that is there refreshes itself.
    const stop = Application.eventBus.on(AiDramaRefreshEvent, () => {
      // With orders on the page the open list answers this event, and loading here too would ask
      // twice. A view that is not visible leaves the event alone.
      if (visible.value && !controller.state.orders?.length) void controller.load();
    });
    return () => {
      stop();
    };
  }, [controller, visible]);
  const { orders, error } = useStore(controller);
  // The controller sets an error only while it has no orders, so this does not take the place of a
  // list.
  if (error !== '') return <ErrorView text={error} retry={() => void controller.load()} />;
  // Undefined means not known yet; an empty array means known, with nothing to offer.
  if (!orders) return <OrderedDramasSoon />;
  if (orders.length > 0) return <OrderedDramas at={controller.position} orders={orders} />;
  return <EmptyView text="暂无内容，点击刷新" onTap={() => void controller.load()} />;
}
