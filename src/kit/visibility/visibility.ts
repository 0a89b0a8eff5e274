import { type RefObject, useEffect, useRef } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';

type Watcher = (fraction: number) => void;

const steps = Array.from({ length: 21 }, (_, step) => step / 20);
const watchers = new WeakMap<Element, Watcher>();
let observer: IntersectionObserver | undefined;

function observe(element: Element, watcher: Watcher): () => void {
  observer ??= new IntersectionObserver(
    (changes) => {
      for (const { target, intersectionRatio } of changes) watchers.get(target)?.(intersectionRatio);
    },
    { threshold: steps },
  );
  watchers.set(element, watcher);
  observer.observe(element);
  return () => {
    watchers.delete(element);
    observer?.unobserve(element);
  };
}

/**
 * Tells how much of an element a person sees, from 0 to 1 in steps of a twentieth: nothing of it while another
 * page covers its own, or while its tab is not the chosen one.
 */
export function useVisibleFraction(element: RefObject<Element | null>, listener: Watcher): void {
  const around = useVisibilityNotifier();
  const latest = useRef(listener);
  useEffect(() => {
    latest.current = listener;
  });
  useEffect(() => {
    if (!element.current) return;
    let onScreen = 0;
    let told: number | undefined;
    const tell = () => {
      const fraction = around.value ? onScreen : 0;
      if (fraction === told) return;
      told = fraction;
      latest.current(fraction);
    };
    const stopObserving = observe(element.current, (fraction) => {
      onScreen = fraction;
      tell();
    });
    const stopFollowing = around.subscribe(tell);
    return () => {
      stopObserving();
      stopFollowing();
      if (told) latest.current(0);
    };
  }, [element, around]);
}
