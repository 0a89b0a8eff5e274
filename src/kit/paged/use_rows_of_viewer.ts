import { useEffect } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { BlocObj } from '@/core/state/bloc_obj';
import type { PagedList } from './paged_list';

type AnyList = Pick<PagedList<unknown>, 'refresh'> & { state: { items: readonly unknown[] } };

/**
 * A list that had nothing for a visitor loads anew once it is seen by whoever has signed in; what they were reading
 * stays where it is.
 */
export function useRowsOfViewer(list: AnyList): void {
  const visible = useVisibilityNotifier();
  useEffect(() => {
    let isVisitor = !BlocObj.user.isLogin;
    const look = () => {
      if (!isVisitor || !BlocObj.user.isLogin || !visible.value) return;
      isVisitor = false;
      if (list.state.items.length === 0) void list.refresh();
    };
    const stops = [BlocObj.user.subscribe(look), visible.subscribe(look)];
    return () => {
      for (const stop of stops) stop();
    };
  }, [list, visible]);
}
