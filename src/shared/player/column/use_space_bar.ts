import { useEffect } from 'react';
import { useEntry, useVisibilityNotifier } from '@/core/router/page';

/** The space bar stops the column's film and lets it go on, as on any player. Buttons and fields keep it for themselves. */
export function useSpaceBar(column: { toggle(): void }): void {
  const entry = useEntry();
  const visibility = useVisibilityNotifier();
  useEffect(() => {
    const press = (event: KeyboardEvent) => {
      if (event.key !== ' ' || !visibility.value || !entry.isCurrent.value) return;
      if (event.target instanceof HTMLElement && event.target.closest('button, input, [contenteditable]')) return;
      event.preventDefault();
      column.toggle();
    };
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, [column, visibility, entry]);
}
