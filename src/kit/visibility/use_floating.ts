import { type RefObject, useEffect, useState } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import styles from './floating.module.css';

/** Bubbles from tab panels when another one is chosen. */
export const panelChange = 'panelchange';
/** Bubbles from what unfolds over a list: nothing floats over it. */
export const unfolding = 'unfolding';

/** Page pixels that a list moves before it counts as scrolled: a resting finger trembles. */
const slack = 8;

/**
 * For a button that floats over lists at a place of its own: it goes when one scrolls on or something unfolds, and is
 * back as soon as one scrolls back, reaches the top, or comes to another tab or page. Lists below it end at least
 * `--floats` high.
 */
export function useFloating(
  button: RefObject<HTMLElement | null>,
  /** False where somebody has put it: there it stays. */
  isActive = true,
): { className: string; inert: boolean } {
  const [isAway, setAway] = useState(false);
  const isVisible = useVisibilityNotifier();
  useEffect(() => {
    const ground = button.current!.offsetParent;
    if (!isActive || !ground) return;
    /** Where each list was last, where it last turned round, and how high it was. */
    const lists = new WeakMap<EventTarget, { last: number; turn: number; height: number }>();
    const scroll = ({ target }: Event) => {
      if (!(target instanceof Element)) return;
      const { scrollTop, scrollHeight: height } = target;
      const before = lists.get(target) ?? { last: 0, turn: 0, height };
      // Rows that scroll sideways stay at their height.
      const way = scrollTop - before.last;
      if (way === 0) return;
      const goesOn = way > 0;
      // Where something above has grown the engine scrolls on, so that what is read stays.
      const isByItself = goesOn && height !== before.height;
      const isTurn = goesOn !== before.last > before.turn;
      const turn = isByItself ? before.turn + way : isTurn ? before.last : before.turn;
      lists.set(target, { last: scrollTop, turn, height });
      if (scrollTop <= 0) setAway(false);
      else if (!isByItself && Math.abs(scrollTop - turn) > slack) setAway(goesOn);
    };
    const comeBack = () => setAway(false);
    const listening = new AbortController();
    const { signal } = listening;
    ground.addEventListener('scroll', scroll, { capture: true, passive: true, signal });
    ground.addEventListener(panelChange, comeBack, { signal });
    ground.addEventListener(unfolding, () => setAway(true), { signal });
    const stop = isVisible.subscribe(() => isVisible.value && comeBack());
    return () => {
      listening.abort();
      stop();
      comeBack();
    };
  }, [button, isActive, isVisible]);
  return { className: `${styles.floating} ${isAway ? styles.away : ''}`, inert: isAway };
}
