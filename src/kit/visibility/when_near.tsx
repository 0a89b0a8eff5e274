import { type ReactNode, useRef } from 'react';
import { useWasNear } from './use_was_near';

interface WhenNearProps {
  /** Gives the place its size until then. */
  className?: string;
  children: () => ReactNode;
}

/** Draws its content when it first comes near the screen, and keeps it from then on. */
export function WhenNear({ className, children }: WhenNearProps) {
  const place = useRef<HTMLDivElement>(null);
  return useWasNear(place) ? children() : <div ref={place} className={className} />;
}
