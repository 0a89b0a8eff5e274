import { type RefObject, useEffect, useState } from 'react';
import { watchNearness } from '../pictures/near_screen';

/** Becomes true when the element first comes near the screen, and stays so. */
export function useWasNear(place: RefObject<Element | null>, initially = false): boolean {
  const [wasNear, setNear] = useState(initially);
  useEffect(() => {
    if (!wasNear) return watchNearness(place.current!, (isNear) => isNear && setNear(true));
  }, [place, wasNear]);
  return wasNear;
}
