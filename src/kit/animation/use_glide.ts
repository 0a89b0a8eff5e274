import { type RefObject, useLayoutEffect, useRef } from 'react';

/** What stands in this place glides to its new one when something before it has come or gone. */
export function useGlide(place: RefObject<HTMLElement | null>): void {
  const stood = useRef(new WeakMap<Element, { x: number; y: number }>());
  useLayoutEffect(() => {
    for (const thing of [...(place.current?.children ?? [])] as HTMLElement[]) {
      const now = { x: thing.offsetLeft, y: thing.offsetTop };
      const before = stood.current.get(thing) ?? now;
      stood.current.set(thing, now);
      const translate = [`${before.x - now.x}px ${before.y - now.y}px`, '0 0'];
      if (before.x !== now.x || before.y !== now.y) thing.animate({ translate }, { duration: 250, easing: 'ease-out' });
    }
  });
}
