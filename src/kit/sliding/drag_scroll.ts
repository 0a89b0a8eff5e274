import { followFinger } from '../fingers/follow_finger';

/**
 * Lets a mouse pull a row that scrolls sideways, as a finger does; a finger needs no help. Answers the function
 * that ends it.
 */
export function dragWithMouse(row: HTMLElement): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  row.addEventListener(
    'pointerdown',
    (down) => {
      if (down.pointerType !== 'mouse' || row.scrollWidth <= row.clientWidth) return;
      const from = row.scrollLeft;
      followFinger(down, {
        slack: 4,
        signal,
        move: ({ x }) => {
          row.style.scrollSnapType = 'none';
          row.scrollLeft = from - x;
        },
        end: ({ speedX }) => {
          row.style.scrollSnapType = '';
          row.scrollBy({ left: -speedX * 160, behavior: 'smooth' });
        },
      });
    },
    { signal },
  );
  return () => listening.abort();
}
