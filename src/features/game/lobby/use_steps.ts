import { type RefObject, useEffect } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { dragWithMouse } from '@/kit/sliding/drag_scroll';
import { phone } from '@/platform/phone';

const every = 2000;
/** What lets a row go. A row that begins to scroll cancels the pointer, while the finger still holds it. */
const ends = ['pointerup', 'touchend', 'touchcancel'] as const;
/** A card and the gap behind it, in design units. */
const step = 118;

/** Moves a row on by one card every two seconds while it is seen and no finger holds it; from its end it starts over. */
export function useSteps(row: RefObject<HTMLElement | null>, moves: boolean): void {
  const isVisible = useVisibilityNotifier();
  useEffect(() => {
    const view = row.current!;
    const stopDragging = dragWithMouse(view);
    if (!moves || matchMedia('(prefers-reduced-motion: reduce)').matches) return stopDragging;
    let isHeld = false;
    const hold = () => {
      isHeld = true;
    };
    const letGo = () => {
      isHeld = false;
    };
    const go = () => {
      const most = view.scrollWidth - view.clientWidth;
      if (isHeld || most <= 0 || !isVisible.value || phone.lifecycle.value !== 'resumed') return;
      const isAtEnd = view.scrollLeft >= most - 1;
      const left = isAtEnd ? 0 : Math.min(most, view.scrollLeft + (step * view.clientWidth) / 393);
      view.scrollTo({ left, behavior: 'smooth' });
    };
    const timer = setInterval(go, every);
    view.addEventListener('pointerdown', hold);
    for (const end of ends) window.addEventListener(end, letGo);
    return () => {
      stopDragging?.();
      clearInterval(timer);
      view.removeEventListener('pointerdown', hold);
      for (const end of ends) window.removeEventListener(end, letGo);
    };
  }, [row, moves, isVisible]);
}
