import { useEffect, useRef } from 'react';
import { useEntry, useVisibilityNotifier } from '@/core/router/page';

interface FilmKeys {
  toggle(): void;
  /** In seconds, also backwards. */
  seekBy(seconds: number): void;
}

const step = 10;
/** They need these keys themselves. */
const keepsSpace = 'button, input, textarea, [contenteditable]';
const keepsArrows = 'input, textarea, [contenteditable], [role="tab"]';

/** The space bar stops the film on the page and lets it go on, left and right go through it, as on any player. */
export function useFilmKeys(film: FilmKeys): void {
  const entry = useEntry();
  const visibility = useVisibilityNotifier();
  const latest = useRef(film);
  useEffect(() => {
    latest.current = film;
  });
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      const { key, target, defaultPrevented, altKey, ctrlKey, metaKey } = event;
      if (defaultPrevented || altKey || ctrlKey || metaKey || !visibility.value || !entry.isCurrent.value) return;
      const isIn = (places: string) => target instanceof Element && target.closest(places) !== null;
      if (key === ' ' && !isIn(keepsSpace)) latest.current.toggle();
      else if (key === 'ArrowLeft' && !isIn(keepsArrows)) latest.current.seekBy(-step);
      else if (key === 'ArrowRight' && !isIn(keepsArrows)) latest.current.seekBy(step);
      else return;
      event.preventDefault();
    };
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, [visibility, entry]);
}
