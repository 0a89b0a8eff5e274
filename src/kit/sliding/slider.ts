import { afterFrame } from '@/core/services/monitoring/drawn_frames';

/**
 * What keeps a drag for itself once it has the focus. Buttons don't: a mouse gives them the focus as it goes down, and
 * cards are buttons.
 */
export const keepsDrags = 'input, select, option, textarea, [contenteditable]';

type SliderCode = typeof import('./slider_code');

let code: SliderCode | undefined;

/**
 * Builds something with the touch slider and answers the function that ends it. The slider's own code comes after
 * what it moves is drawn: nobody swipes a page that is not there yet.
 */
export function withSlider(build: (code: SliderCode) => () => void): () => void {
  if (code) return build(code);
  let end: (() => void) | undefined;
  let isOver = false;
  const take = (loaded: SliderCode) => {
    code = loaded;
    if (!isOver) end = build(loaded);
  };
  // Without it, taps still lead everywhere.
  afterFrame(() => void import('./slider_code').then(take, () => {}));
  return () => {
    isOver = true;
    end?.();
  };
}
