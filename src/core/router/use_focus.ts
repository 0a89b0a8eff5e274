import { type RefObject, useLayoutEffect, useRef } from 'react';
import { phone } from '@/platform/phone';
import { useValue } from '../state/use_store';
import { type Entry, navigator } from './navigator';

const fields = 'input, textarea, [contenteditable], iframe';
const client = '云帆';

/**
 * Whatever comes to the top takes the focus, and takes it back to where it was when it comes there again. A field gets
 * it back only where the keyboard stood, or that would jump up after every dialog.
 */
export function useFocus(entry: Entry, place: RefObject<HTMLElement | null>): void {
  const isCurrent = useValue(entry.isCurrent);
  const last = useRef<HTMLElement>(undefined);
  useLayoutEffect(() => {
    if (!isCurrent) return;
    const layer = place.current!;
    const isStart = navigator.entries[0] === entry && !last.current;
    const target = last.current?.isConnected ? last.current : layer;
    const take = () => {
      // Something inside may have taken the focus already, and the keyboard with it.
      if (!isStart && !layer.contains(document.activeElement)) target.focus({ preventScroll: true });
    };
    // The focus needs to know where everything stands. What has just come waits for the frame that finds out anyway.
    const frame = entry.phase === 'arriving' ? requestAnimationFrame(take) : take();
    return () => {
      if (frame !== undefined) cancelAnimationFrame(frame);
      const active = document.activeElement;
      const isHere = active instanceof HTMLElement && layer.contains(active);
      last.current = isHere && (phone.keyboard.value > 0 || !active.matches(fields)) ? active : undefined;
    };
  }, [isCurrent, entry, place]);

  // The name of the page on top is the window's, and what a screen reader says when the page opens.
  useLayoutEffect(() => {
    if (!isCurrent || entry.spec.kind !== 'page') return;
    const page = place.current!;
    document.title = client;
    if (navigator.entries[0] === entry) return;
    const tell = () => {
      const name = page.querySelector('h1')?.textContent;
      if (!name) return;
      page.ariaLabel = name;
      document.title = `${name} · ${client}`;
      content.disconnect();
    };
    // It may still be on its way.
    const content = new MutationObserver(tell);
    content.observe(page, { childList: true, subtree: true });
    tell();
    return () => content.disconnect();
  }, [isCurrent, entry, place]);
}
