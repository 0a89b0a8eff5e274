import { useEffect } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { BlocObj } from '@/core/state/bloc_obj';
import type { PagedList } from './paged_list';

type AnyList = Pick<PagedList<unknown>, 'refresh'> & { state: { items: readonly unknown[] } };

/**
 * Rows carry the marks of the person for whom they were loaded. For somebody else the list loads anew once it is
 * seen; what a visitor was reading stays where it is when they sign in.
 */
export function useRowsOfViewer(list: AnyList): void {
  const visible = useVisibilityNotifier();
  useEffect(() => {
    let viewer = BlocObj.user.userId;
    const look = () => {
      const { userId } = BlocObj.user;
      if (userId === 0 || userId === viewer || !visible.value) return;
      const isStale = viewer !== 0 || list.state.items.length === 0;
      viewer = userId;
      if (isStale) void list.refresh();
    };
    const stops = [BlocObj.user.subscribe(look), visible.subscribe(look)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [list, visible]);
}
