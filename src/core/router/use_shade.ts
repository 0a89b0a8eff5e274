import { type RefObject, useLayoutEffect, useRef } from 'react';
import type { Darkness } from './navigator';
import { pulled } from './transitions';

interface ShadeProps extends Darkness {
  hidden: boolean;
  /** Something else is just covering it: it stays as dark as it is. */
  stays: boolean;
}

/** How darkness is drawn: as a layer over a page, and on a dialog, whose corners are round, by itself. */
const ways = {
  opacity: { write: (dark: number) => String(dark), read: Number },
  filter: {
    write: (dark: number) => (dark > 0 ? `brightness(${1 - dark})` : ''),
    read: (value: string) => 1 - Number.parseFloat(value.split('(')[1] ?? '1'),
  },
};

/** No change takes longer, in milliseconds. */
const longest = 250;
/** What follows a dialog may need some frames to open: until then it gets no lighter. */
const between = 50;

/**
 * Dims what lies beneath dialogs and sheets: one shade for all of them, which stays while one gives way to the next, and
 * comes and goes with a sheet that is pulled.
 */
export function useShade(
  view: RefObject<HTMLElement | null>,
  way: keyof typeof ways,
  { dark, rest, showsAfter, hidden, stays }: ShadeProps,
): void {
  const shown = useRef({ dark: 0, since: Number.NEGATIVE_INFINITY });
  useLayoutEffect(() => {
    const { style } = view.current!;
    const { read, write } = ways[way];
    const look = (darkness: number, transition = 'none') => {
      shown.current.dark = darkness;
      style.transition = transition;
      style[way] = write(darkness);
    };
    const turn = (timing: string) => {
      shown.current.since = performance.now();
      look(dark, `${way} ${timing}`);
    };
    const now = () => read(getComputedStyle(view.current!)[way]);

    // What changes while nobody sees it is so at once.
    if (hidden) look(dark);
    else if (stays && performance.now() - shown.current.since < longest) look(now());
    else if (!stays && dark !== shown.current.dark)
      turn(`var(--time-shade) linear ${dark < shown.current.dark ? between : showsAfter}ms`);
    return pulled.subscribe(() => {
      const { by, height, pace } = pulled.value;
      if (by > 0) look(dark - (dark - rest) * Math.min(1, by / height));
      if (!pace || hidden || stays) return;
      // What has begun at its own pace goes on from here at the sheet's.
      look(now());
      now();
      turn(`${pace.duration}ms ${pace.easing}`);
    });
  }, [view, way, dark, rest, showsAfter, hidden, stays]);
}
