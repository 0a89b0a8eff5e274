import { useEffect } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import type { PagedList } from './paged_list';

/** What a list shows may have changed on another page: it is renewed whenever it is seen again. */
export function useRenewWhenSeen(list: Pick<PagedList<unknown>, 'renew'>): void {
  const visible = useVisibilityNotifier();
  useEffect(
    () =>
      visible.subscribe(() => {
        if (visible.value) void list.renew();
      }),
    [list, visible],
  );
}
