import { type RefObject, useEffect } from 'react';
import { withFrame } from '@/core/services/monitoring/drawn_frames';

/** How far something may step aside, in its own heights, and in how many steps it looks for a place in each. */
const farthest = 3;
const steps = 8;
/** Page pixels between it and the words. */
const gap = 3;
/** What can be pressed counts as words up to this size, in page pixels; larger things are cards, which have room. */
const [widest, highest] = [200, 56];
/** Milliseconds without a movement after which the page counts as resting. */
const rests = 150;

interface ClearOptions {
  /** False where somebody has put it. */
  isActive?: boolean;
  /** It stands at the lower edge and has nowhere to go below. */
  upwards?: boolean;
}

/**
 * For a button that floats over a page: whenever the page has come to rest and words or other buttons would lie under
 * it, it steps aside, up or down. Where nothing near is free it leaves, until somebody scrolls up. Its place without
 * that is its own; give it a transition on `translate` and `opacity`.
 */
export function useClearOfWords(
  button: RefObject<HTMLElement | null>,
  { isActive = true, upwards = false }: ClearOptions = {},
): void {
  useEffect(
    () => (isActive ? withFrame(() => stepAside(button.current!, upwards)) : undefined),
    [button, isActive, upwards],
  );
}

/** Until what it answers is called. */
function stepAside(floating: HTMLElement, upwards: boolean): (() => void) | undefined {
  const ground = floating.offsetParent;
  if (!ground) return undefined;
  let timer: ReturnType<typeof setTimeout>;
  const heights = new WeakMap<EventTarget, number>();
  let goesOn = false;
  const later = (event?: Event) => {
    if (event?.type === 'scroll' && event.target instanceof Element) {
      const { target } = event;
      const way = target.scrollTop - (heights.get(target) ?? 0);
      heights.set(target, target.scrollTop);
      if (way !== 0) goesOn = way > 0;
      if (!goesOn) show(floating, true);
    }
    clearTimeout(timer);
    timer = setTimeout(() => {
      if (floating.matches(':active')) return later();
      // Measuring under another page would lay this one out for nobody.
      if (!floating.checkVisibility()) return;
      const { heights, isFree } = clearestPlace(floating, ground, upwards);
      floating.style.translate = `0 ${heights * floating.offsetHeight}px`;
      show(floating, isFree || !goesOn);
    }, rests);
  };
  later();
  const listening = new AbortController();
  // New rows bring new pictures, and panels that are swiped end with a transition.
  for (const sign of ['scroll', 'load', 'transitionend'])
    ground.addEventListener(sign, later, { capture: true, passive: true, signal: listening.signal });
  // Under a finger it stays where it is, or the tap would fall on what lies beneath.
  const stay = () => {
    floating.style.translate = getComputedStyle(floating).translate;
    later();
  };
  floating.addEventListener('pointerdown', stay, { signal: listening.signal });
  return () => {
    clearTimeout(timer);
    listening.abort();
    floating.style.translate = '';
    show(floating, true);
  };
}

function show(floating: HTMLElement, isShown: boolean): void {
  floating.inert = !isShown;
  floating.style.opacity = isShown ? '' : '0';
}

/** How far down an element has stepped, in page pixels. */
function steppedBy(floating: HTMLElement, height: number): number {
  const [, down = '0'] = getComputedStyle(floating).translate.split(' ');
  return (Number.parseFloat(down) * height) / floating.offsetHeight;
}

/** Where the least lies under it, in its own heights from its place; of several the nearest. */
function clearestPlace(floating: HTMLElement, ground: Element, upwards: boolean): { heights: number; isFree: boolean } {
  const { left, right, height, top: now } = floating.getBoundingClientRect();
  const best = { heights: 0, covers: Number.POSITIVE_INFINITY };
  if (height === 0) return { heights: 0, isFree: true };
  const top = now - steppedBy(floating, height);
  const reach = height * farthest;
  const words = wordsBetween(top - reach, top + height + reach, ground, floating).filter(
    (word) => word.left < right + gap && word.right > left - gap,
  );
  for (let step = 0; step <= farthest * steps && best.covers > 0; step++)
    for (const heights of upwards ? [-step / steps] : [step / steps, -step / steps]) {
      const place = top + heights * height;
      let covers = 0;
      for (const word of words)
        covers += Math.max(0, Math.min(word.bottom + gap, place + height) - Math.max(word.top - gap, place));
      if (covers < best.covers) Object.assign(best, { heights, covers });
    }
  return { heights: best.heights, isFree: best.covers === 0 };
}

/** Where words, icons and small buttons stand between two heights of the page. What lies wholly above or below is not looked into. */
function wordsBetween(top: number, bottom: number, ground: Element, except: Node): DOMRect[] {
  const range = document.createRange();
  const found: DOMRect[] = [];
  const walker = document.createTreeWalker(ground, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT, (node) => {
    // Other tabs lie hidden in the same place.
    if (node === except || (node instanceof HTMLElement && node.inert)) return NodeFilter.FILTER_REJECT;
    if (!(node instanceof Element)) range.selectNodeContents(node);
    const place = (node instanceof Element ? node : range).getBoundingClientRect();
    if (place.bottom < top || place.top > bottom) return NodeFilter.FILTER_REJECT;
    const isSmall = node instanceof HTMLButtonElement && place.width <= widest && place.height <= highest;
    if (node instanceof HTMLElement && !isSmall) return NodeFilter.FILTER_ACCEPT;
    found.push(place);
    return NodeFilter.FILTER_REJECT;
  });
  while (walker.nextNode());
  return found;
}
