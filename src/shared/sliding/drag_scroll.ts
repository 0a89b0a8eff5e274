/**
 * Lets a mouse pull a row that scrolls sideways, as a finger does; a finger needs no help. Answers the function
 * that ends it.
 */
export function dragWithMouse(row: HTMLElement): () => void {
  const listening = new AbortController();
  row.addEventListener(
    'pointerdown',
    ({ pointerType, button, clientX }) => {
      if (pointerType !== 'mouse' || button !== 0 || row.scrollWidth <= row.clientWidth) return;
      const from = row.scrollLeft;
      const held = new AbortController();
      const signal = AbortSignal.any([held.signal, listening.signal]);
      let last = { x: clientX, time: 0, speed: 0 };
      let moved = false;
      const move = (event: PointerEvent) => {
        if (!moved && Math.abs(event.clientX - clientX) < 5) return;
        moved = true;
        row.style.scrollSnapType = 'none';
        row.scrollLeft = from + clientX - event.clientX;
        const time = Math.max(1, event.timeStamp - last.time);
        last = { x: event.clientX, time: event.timeStamp, speed: (last.x - event.clientX) / time };
      };
      const up = () => {
        held.abort();
        if (!moved) return;
        row.style.scrollSnapType = '';
        row.scrollBy({ left: last.speed * 160, behavior: 'smooth' });
        swallowClick(row);
      };
      window.addEventListener('pointermove', move, { signal });
      window.addEventListener('pointerup', up, { signal });
    },
    { signal: listening.signal },
  );
  return () => listening.abort();
}

/** A mouse that has pulled something lets go over what it did not mean to press. */
export function swallowClick(view: HTMLElement): void {
  const stop = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
  };
  view.addEventListener('click', stop, { capture: true, once: true });
  setTimeout(() => view.removeEventListener('click', stop, { capture: true }));
}
