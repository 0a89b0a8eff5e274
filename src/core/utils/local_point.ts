export interface Point {
  x: number;
  y: number;
}

/**
 * Turns ways over the page into an element's own units: the phone may be turned or drawn smaller. An element that is
 * as wide as it is high does not tell whether it is turned.
 */
export function unitsOf(element: HTMLElement): (way: Point) => Point {
  const box = element.getBoundingClientRect();
  const { offsetWidth: width, offsetHeight: height } = element;
  const isTurned = width > height !== box.width > box.height;
  const across = (isTurned ? height : width) / (box.width || 1);
  const down = (isTurned ? width : height) / (box.height || 1);
  return ({ x, y }) => (isTurned ? { x: y * down, y: -x * across } : { x: x * across, y: y * down });
}

/** Where an event lies in an element's own units. */
export function localPoint(element: HTMLElement, event: { clientX: number; clientY: number }): Point {
  const box = element.getBoundingClientRect();
  const isTurned = element.offsetWidth > element.offsetHeight !== box.width > box.height;
  return unitsOf(element)({ x: event.clientX - (isTurned ? box.right : box.left), y: event.clientY - box.top });
}
