const mark = 'lumacast';

/**
 * Turns the browser's back button and Escape into the phone's back gesture. One entry of ours stands above the
 * page's own in the browser's history; whoever steps down from it is sent up again.
 */
export function joinBackGesture(back: () => void): void {
  const guarded = () => history.state === mark;
  // Browsers skip entries that were added before the person touched the page.
  const guard = () => {
    if (!guarded()) history.pushState(mark, '');
  };
  window.addEventListener('pointerup', guard);
  window.addEventListener('keyup', guard);
  window.addEventListener('popstate', () => {
    if (guarded()) return;
    history.forward();
    back();
  });
  window.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || event.defaultPrevented || event.isComposing) return;
    event.preventDefault();
    back();
  });
}
