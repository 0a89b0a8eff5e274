export interface Point {
  x: number;
  y: number;
}

/** Where an event lies in an element's own units, also while the phone is turned or drawn smaller. */
export function localPoint(element: HTMLElement, event: { clientX: number; clientY: number }): Point {
  const box = element.getBoundingClientRect();
  const { offsetWidth: width, offsetHeight: height } = element;
  const across = (event.clientX - box.left) / (box.width || 1);
  const down = (event.clientY - box.top) / (box.height || 1);
  const isTurned = width > height !== box.width > box.height;
  return isTurned ? { x: down * width, y: (1 - across) * height } : { x: across * width, y: down * height };
}
