import { afterFrame } from '@/core/services/monitoring/drawn_frames';

/**
 * What keeps a drag for itself once it has the focus. Buttons don't: a mouse gives them the focus as it goes down, and
 * cards are buttons.
 */
export const keepsDrags = 'input, select, option, textarea, [contenteditable]';

type SliderCode = typeof import('./slider_code');

/**
 * Builds something with the touch slider and answers the function that ends it. The slider measures what it moves, so
 * that is drawn first: nobody swipes a page that is not there yet.
 */
export function withSlider(build: (code: SliderCode) => () => void): () => void {
  let end: (() => void) | undefined;
  let isOver = false;
  const take = (loaded: SliderCode) => {
    if (!isOver) end = build(loaded);
  };
  // Without it, taps still lead everywhere.
  afterFrame(() => void import('./slider_code').then(take, () => {}));
  return () => {
    isOver = true;
    end?.();
  };
}
