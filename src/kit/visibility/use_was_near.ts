import { type RefObject, useEffect, useState } from 'react';
import { afterFrame } from '@/core/services/monitoring/drawn_frames';
import { watchNearness } from '../pictures/near_screen';

const turns: (() => void)[] = [];

/** What comes near at once is drawn one a frame. */
function inTurn(draw: () => void): void {
  const next = () => {
    turns[0]!();
    afterFrame(() => {
      turns.shift();
      if (turns.length > 0) next();
    });
  };
  if (turns.push(draw) === 1) next();
}

/** Becomes true when the element first comes near the screen or is known to be there, and stays so. */
export function useWasNear(place: RefObject<Element | null>, isKnownToBe = false): boolean {
  const [wasNear, setNear] = useState(isKnownToBe);
  if (isKnownToBe && !wasNear) setNear(true);
  useEffect(() => {
    if (!wasNear) return watchNearness(place.current!, (isNear) => isNear && inTurn(() => setNear(true)));
  }, [place, wasNear]);
  return wasNear;
}
