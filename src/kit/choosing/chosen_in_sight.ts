import { type RefObject, useLayoutEffect } from 'react';

const chosen = '[aria-pressed="true"], [aria-current="true"], [aria-checked="true"]';

/** A list of choices opens where the chosen one is: in the middle, unless it is seen from the start. */
export function useChosenInSight(list: RefObject<HTMLElement | null>, isOpen = true): void {
  useLayoutEffect(() => {
    if (!isOpen) return;
    for (const one of list.current!.querySelectorAll(chosen))
      for (let up = one.parentElement!; list.current!.contains(up); up = up.parentElement!) {
        const [box, view] = [one.getBoundingClientRect(), up.getBoundingClientRect()];
        if (box.bottom > view.bottom) up.scrollTop += (box.top + box.bottom - view.top - view.bottom) / 2;
        if (box.right > view.right) up.scrollLeft += (box.left + box.right - view.left - view.right) / 2;
      }
  }, [list, isOpen]);
}
