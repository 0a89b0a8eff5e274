import { type ReactNode, useEffect, useRef, useState } from 'react';
import { watchNearness } from '@/shared/pictures/near_screen';

interface WhenNearProps {
  /** Gives the place its size until then. */
  className?: string;
  children: () => ReactNode;
}

/** Draws its content when it first comes near the screen, and keeps it from then on. */
export function WhenNear({ className, children }: WhenNearProps) {
  const place = useRef<HTMLDivElement>(null);
  const [isDrawn, setDrawn] = useState(false);
  useEffect(() => {
    if (!isDrawn) return watchNearness(place.current!, (isNear) => isNear && setDrawn(true));
  }, [isDrawn]);
  return isDrawn ? children() : <div ref={place} className={className} />;
}
