/** Signs that the page draws for a moving finger. */
const signs = ['pointermove', 'wheel', 'scroll'];
/** Milliseconds for which frames are still counted after the last sign. */
const lingers = 200;

/** Calls back once the next frame has been drawn. */
export function afterFrame(act: () => void): void {
  // Without a screen, as in tests, nothing is ever drawn.
  if (typeof requestAnimationFrame === 'function') requestAnimationFrame(() => setTimeout(act));
}

/**
 * Begins something that measures once the next frame is laid out anyway: earlier it would cost a layout of its own.
 * What it answers ends it, as the answer of this does.
 */
export function withFrame(begin: () => unknown): () => void {
  let end: unknown;
  const frame = requestAnimationFrame(() => {
    end = begin();
  });
  return () => {
    cancelAnimationFrame(frame);
    if (typeof end === 'function') end();
  };
}

/**
 * Tells how many milliseconds each frame took. Asking for frames makes the page draw them, so they are only counted
 * while it draws anyway: neither a still screen nor an animation that runs by itself costs more for being measured.
 */
export function watchFrames(onFrame: (duration: number) => void): void {
  if (typeof document === 'undefined') return;
  let last: number | undefined;
  let until = 0;
  let isFollowing = false;
  const follow = (now: number) => {
    if (last !== undefined) onFrame(now - last);
    isFollowing = now < until;
    last = isFollowing ? now : undefined;
    if (isFollowing) requestAnimationFrame(follow);
  };
  const wake = () => {
    until = performance.now() + lingers;
    if (isFollowing) return;
    isFollowing = true;
    requestAnimationFrame(follow);
  };
  for (const sign of signs) document.addEventListener(sign, wake, { capture: true, passive: true });
  // Nothing is drawn while the page is hidden.
  document.addEventListener('visibilitychange', () => {
    last = undefined;
  });
}
