import { useEffect, useRef, useState } from 'react';
import { changes, Freshness, type Matter } from '../state/changes';
import { useVisibilityNotifier } from './page';

/**
 * Calls `look` whenever this view is seen again. With `atOnce` also with every change, seen or not: for what nobody
 * has under their fingers, such as sums of money.
 */
export function useLookAgain(look: () => void, atOnce = false): void {
  const isVisible = useVisibilityNotifier();
  useEffect(() => {
    const lookIfSeen = () => isVisible.value && look();
    const stops = [
      isVisible.subscribe(() => {
        lookIfSeen();
        // What somebody did just before they came back may not have been answered yet.
        if (isVisible.value) changes.afterExpected(lookIfSeen);
      }),
    ];
    if (atOnce) stops.push(changes.subscribe(look));
    return () => {
      for (const stop of stops) stop();
    };
  }, [isVisible, look, atOnce]);
}

/** Asks again for what this view shows beside lists, once one of these matters has changed. */
export function useRenewal(shows: readonly Matter[], renew: () => unknown, atOnce = false): void {
  const latest = useRef(renew);
  latest.current = renew;
  const [look] = useState(() => {
    const freshness = new Freshness(shows);
    freshness.asked();
    return () => {
      if (!freshness.isStale) return;
      freshness.asked();
      void latest.current();
    };
  });
  useLookAgain(look, atOnce);
}
