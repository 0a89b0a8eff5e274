/*
 * Puts a bar of orders above one grid of dramas. The bar and the grid follow the same position, so
 * choosing a tab changes which list the grid shows. The lists belong to the caller, and that is
 * why their pages outlive a change of tab.
 */
import { type ReactNode, useMemo, useRef } from 'react';
import { AiDramaRefreshEvent } from '@/core/foundation/events';
import { useValue } from '@/core/state/use_store';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import { InPlace } from '@/kit/paged/in_place';
import type { PagedList } from '@/kit/paged/paged_list';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { TabBar } from '@/kit/tabs/tab_bar';
import type { TabPosition } from '@/kit/tabs/tab_position';
import { DramaGrid, DramaGridSoon } from '@/shared/dramas/ai_drama_paged_view';
import styles from './ordered_dramas.module.css';

/**
 * The id names the tab and also the place that InPlace keeps, so it must be unique among the
 * orders.
 */
export interface DramaOrder {
  id: string | number;
  label: string;
  testId?: string;
  list: PagedList<AiDrama>;
}

interface OrderedDramasProps {
  at: TabPosition;
  orders: readonly DramaOrder[];
  emptyText?: string;
  /** For cards that must not open the page they stand on. */
  row?: (drama: AiDrama) => ReactNode;
}

/** What stands for them before their orders are known. */
export const OrderedDramasSoon = () => (
  <div className={styles.soon}>
    <DramaGridSoon />
  </div>
);

/** The same dramas in several orders; each keeps what it has loaded. */
export function OrderedDramas({ at, orders, emptyText, row }: OrderedDramasProps) {
  // Built anew only when the orders change, not at each change of tab.
  const tabs = useMemo(() => orders.map(({ id, label, testId }) => ({ id, label, testId })), [orders]);
  const { id, list } = orders[useValue(at.index)] ?? orders[0]!;
  const handle = useRef<RefreshListHandle>(null);
  useRefreshOnTap(handle, AiDramaRefreshEvent);
  return (
    <>
      <div className={styles.orders}>
        <TabBar at={at} tabs={tabs} />
      </div>
      <InPlace of={id}>
        <DramaGrid ref={handle} list={list} emptyText={emptyText} {...(row && { row })} />
      </InPlace>
    </>
  );
}
