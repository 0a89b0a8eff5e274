/** How far beyond the screen a picture is fetched, in page pixels. */
const margin = 700;

const watchers = new WeakMap<Element, (near: boolean) => void>();
let observer: IntersectionObserver | undefined;

/** Tells whether an element is on the screen or will soon be; answers the function that ends it. */
export function watchNearness(element: Element, watcher: (near: boolean) => void): () => void {
  observer ??= new IntersectionObserver(
    (changes) => {
      for (const { target, isIntersecting } of changes) watchers.get(target)?.(isIntersecting);
    },
    // The first margin reaches beyond the window, the second beyond the edges of lists that scroll.
    { rootMargin: `${margin}px`, scrollMargin: `${margin}px` } as IntersectionObserverInit,
  );
  watchers.set(element, watcher);
  observer.observe(element);
  return () => {
    watchers.delete(element);
    observer?.unobserve(element);
  };
}

/** The same at this moment. */
export function isNearScreen(element: Element): boolean {
  if (!element.checkVisibility({ contentVisibilityAuto: true, visibilityProperty: true })) return false;
  const { top, bottom, left, right } = element.getBoundingClientRect();
  return bottom > -margin && top < innerHeight + margin && right > -margin && left < innerWidth + margin;
}
