/** How far something may step aside, in its own heights, and in how many steps it looks for a place in each. */
const farthest = 3;
const steps = 8;
/** Page pixels between it and the words. */
const gap = 3;

/**
 * How many of its own heights what floats at `place` over `ground` must go down (or up, below 0) to cover none of the
 * words there; 0 where it may stay, and where nothing near is free.
 */
export function wayToClearPlace(place: HTMLElement, ground: HTMLElement): number {
  const { top, bottom, left, right, height } = place.getBoundingClientRect();
  const reach = height * farthest;
  const words = wordsBetween(top - reach, bottom + reach, ground, place).filter(
    (word) => word.left < right + gap && word.right > left - gap,
  );
  const isFree = (heights: number) => {
    const way = heights * height;
    return words.every((word) => word.bottom + gap <= top + way || word.top - gap >= bottom + way);
  };
  for (let step = 0; step <= farthest * steps; step++) {
    const found = [step / steps, -step / steps].find(isFree);
    if (found !== undefined) return found;
  }
  return 0;
}

/** Where words stand between two heights of the page. What lies wholly above or below is not looked into. */
function wordsBetween(top: number, bottom: number, ground: HTMLElement, except: Node): DOMRect[] {
  const range = document.createRange();
  const found: DOMRect[] = [];
  const walker = document.createTreeWalker(ground, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT, (node) => {
    if (node === except) return NodeFilter.FILTER_REJECT;
    if (!(node instanceof Element)) range.selectNodeContents(node);
    const place = (node instanceof Element ? node : range).getBoundingClientRect();
    if (place.bottom < top || place.top > bottom) return NodeFilter.FILTER_REJECT;
    if (!(node instanceof Element)) found.push(place);
    return NodeFilter.FILTER_ACCEPT;
  });
  while (walker.nextNode());
  return found;
}
