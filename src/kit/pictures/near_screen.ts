/** How far beyond the screen rows are drawn and pictures fetched, in page pixels. */
const margin = 700;
/** Milliseconds after which a list looks beyond the screen: what is on it comes first. */
const settles = 1000;

type Watcher = (near: boolean) => void;
const watchers = new WeakMap<Element, Set<Watcher>>();
/** One for each list. */
const lookouts = new WeakMap<Element, Lookout>();

class Lookout {
  private readonly watched = new Set<Element>();
  private observer = lookFrom(null);

  constructor(list: Element | null) {
    if (!list) return;
    setTimeout(() => {
      this.observer.disconnect();
      // Seen from the window, the margin would end at whatever clips around the list, such as its page.
      this.observer = lookFrom(list);
      for (const element of this.watched) this.observer.observe(element);
    }, settles);
  }

  watch(element: Element): void {
    this.watched.add(element);
    this.observer.observe(element);
  }

  leave(element: Element): void {
    this.watched.delete(element);
    this.observer.unobserve(element);
  }
}

function lookFrom(root: Element | null): IntersectionObserver {
  const tell = (changes: IntersectionObserverEntry[]) => {
    for (const { target, isIntersecting } of changes)
      for (const watcher of [...(watchers.get(target) ?? [])]) watcher(isIntersecting);
  };
  // The first margin reaches beyond the root, the second beyond the edges of strips in it.
  const options = { root, rootMargin: `${margin}px`, scrollMargin: `${margin}px` };
  return new IntersectionObserver(tell, options as IntersectionObserverInit);
}

/** Tells whether an element is on the screen or will soon be; answers the function that ends it. */
export function watchNearness(element: Element, watcher: Watcher): () => void {
  const list = element.closest('[data-list]');
  const key = list ?? document.documentElement;
  const lookout = lookouts.get(key) ?? new Lookout(list);
  lookouts.set(key, lookout);
  const ofElement = watchers.get(element) ?? new Set();
  watchers.set(element, ofElement.add(watcher));
  lookout.watch(element);
  return () => {
    ofElement.delete(watcher);
    if (ofElement.size === 0) lookout.leave(element);
  };
}

/** The same at this moment. */
export function isNearScreen(element: Element): boolean {
  if (!element.checkVisibility({ contentVisibilityAuto: true, visibilityProperty: true })) return false;
  const { top, bottom, left, right } = element.getBoundingClientRect();
  return bottom > -margin && top < innerHeight + margin && right > -margin && left < innerWidth + margin;
}
