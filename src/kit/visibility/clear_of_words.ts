import { type RefObject, useEffect } from 'react';

/** How far something may step aside, in its own heights, and in how many steps it looks for a place in each. */
const farthest = 3;
const steps = 8;
/** Page pixels between it and the words. */
const gap = 3;
/** Milliseconds without a movement after which the page counts as resting. */
const rests = 150;

interface ClearOptions {
  /** False where somebody has put it. */
  isActive?: boolean;
  /** It stands at the lower edge and has nowhere to go below. */
  upwards?: boolean;
}

/**
 * For a button that floats over a page: whenever the page has come to rest and words would lie under the button, it
 * steps aside, up or down. Its place without that is its own; give it a transition on `translate`.
 */
export function useClearOfWords(
  button: RefObject<HTMLElement | null>,
  { isActive = true, upwards = false }: ClearOptions = {},
): void {
  useEffect(() => {
    const floating = button.current!;
    const ground = floating.offsetParent;
    if (!isActive || !ground) return;
    let timer: ReturnType<typeof setTimeout>;
    const later = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        // Measuring under another page would lay this one out for nobody.
        if (!floating.checkVisibility()) return;
        floating.style.translate = `0 ${wayToClearPlace(floating, ground, upwards) * floating.offsetHeight}px`;
      }, rests);
    };
    later();
    const listening = new AbortController();
    // New rows bring new pictures, and panels that are swiped end with a transition.
    for (const sign of ['scroll', 'load', 'transitionend'])
      ground.addEventListener(sign, later, { capture: true, passive: true, signal: listening.signal });
    return () => {
      clearTimeout(timer);
      listening.abort();
      floating.style.translate = '';
    };
  }, [button, isActive, upwards]);
}

/** How far down an element has stepped, in page pixels. */
function steppedBy(floating: HTMLElement, height: number): number {
  const [, down = '0'] = getComputedStyle(floating).translate.split(' ');
  return (Number.parseFloat(down) * height) / floating.offsetHeight;
}

/** In its own heights; 0 where it may stay, and where nothing near is free. */
function wayToClearPlace(floating: HTMLElement, ground: Element, upwards: boolean): number {
  const { left, right, height, top: now } = floating.getBoundingClientRect();
  if (height === 0) return 0;
  const top = now - steppedBy(floating, height);
  const reach = height * farthest;
  const words = wordsBetween(top - reach, top + height + reach, ground, floating).filter(
    (word) => word.left < right + gap && word.right > left - gap,
  );
  const isFree = (heights: number) => {
    const place = top + heights * height;
    return words.every((word) => word.bottom + gap <= place || word.top - gap >= place + height);
  };
  for (let step = 0; step <= farthest * steps; step++) {
    const found = (upwards ? [-step / steps] : [step / steps, -step / steps]).find(isFree);
    if (found !== undefined) return found;
  }
  return 0;
}

/** Where words stand between two heights of the page. What lies wholly above or below is not looked into. */
function wordsBetween(top: number, bottom: number, ground: Element, except: Node): DOMRect[] {
  const range = document.createRange();
  const found: DOMRect[] = [];
  const walker = document.createTreeWalker(ground, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT, (node) => {
    // Other tabs lie hidden in the same place.
    if (node === except || (node instanceof HTMLElement && node.inert)) return NodeFilter.FILTER_REJECT;
    if (!(node instanceof Element)) range.selectNodeContents(node);
    const place = (node instanceof Element ? node : range).getBoundingClientRect();
    if (place.bottom < top || place.top > bottom) return NodeFilter.FILTER_REJECT;
    if (!(node instanceof Element)) found.push(place);
    return NodeFilter.FILTER_ACCEPT;
  });
  while (walker.nextNode());
  return found;
}
