import { type RefObject, useEffect } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { PullToRefreshPage } from '@/core/foundation/events';
import { useVisibilityNotifier } from '@/core/router/page';
import type { RefreshListHandle } from './refresh_list';

/** Refreshes the list in sight when its tab is tapped once more. */
export function useRefreshOnTap(
  list: RefObject<RefreshListHandle | null>,
  event: typeof PullToRefreshPage = PullToRefreshPage,
): void {
  const visible = useVisibilityNotifier();
  useEffect(
    () =>
      Application.eventBus.on(event, () => {
        if (visible.value) list.current?.requestRefresh();
      }),
    [list, visible, event],
  );
}
