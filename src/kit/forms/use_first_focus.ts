import { type RefObject, useLayoutEffect, useState } from 'react';
import { withFrame } from '@/core/services/monitoring/drawn_frames';

/** For a field that somebody has come for: it takes the focus, and the keyboard with it, when it is first drawn. */
export function useFirstFocus(field: RefObject<HTMLElement | null>, wanted = true): void {
  const [isWanted] = useState(wanted);
  // Its page may still be sliding in: the browser must not scroll to meet it.
  useLayoutEffect(
    () => (isWanted ? withFrame(() => field.current?.focus({ preventScroll: true })) : undefined),
    [field, isWanted],
  );
}
