import { type ReactNode, startTransition, useEffect, useState } from 'react';
import { afterFrame } from '@/core/services/monitoring/drawn_frames';

interface LaterProps {
  /** Stands in its place until then. */
  soon?: ReactNode;
  children: ReactNode;
}

/** Draws what stands further down after what is seen first, so that both take their turns. */
export function Later({ soon, children }: LaterProps): ReactNode {
  const [isFirstSeen, setFirstSeen] = useState(false);
  useEffect(() => afterFrame(() => startTransition(() => setFirstSeen(true))), []);
  return isFirstSeen ? children : soon;
}
