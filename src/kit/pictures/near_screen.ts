/** How far beyond the screen a picture is fetched, in page pixels. */
const margin = 700;

type Watcher = (near: boolean) => void;
const watchers = new WeakMap<Element, Set<Watcher>>();
let observer: IntersectionObserver | undefined;

/** Tells whether an element is on the screen or will soon be; answers the function that ends it. */
export function watchNearness(element: Element, watcher: Watcher): () => void {
  observer ??= new IntersectionObserver(
    (changes) => {
      for (const { target, isIntersecting } of changes)
        for (const watcher of [...(watchers.get(target) ?? [])]) watcher(isIntersecting);
    },
    // The first margin reaches beyond the window, the second beyond the edges of lists that scroll.
    { rootMargin: `${margin}px`, scrollMargin: `${margin}px` } as IntersectionObserverInit,
  );
  const ofElement = watchers.get(element) ?? new Set();
  watchers.set(element, ofElement.add(watcher));
  observer.observe(element);
  return () => {
    ofElement.delete(watcher);
    if (ofElement.size === 0) observer?.unobserve(element);
  };
}

/** The same at this moment. */
export function isNearScreen(element: Element): boolean {
  if (!element.checkVisibility({ contentVisibilityAuto: true, visibilityProperty: true })) return false;
  const { top, bottom, left, right } = element.getBoundingClientRect();
  return bottom > -margin && top < innerHeight + margin && right > -margin && left < innerWidth + margin;
}
