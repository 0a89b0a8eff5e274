import { useMemo, useSyncExternalStore } from 'react';
import { useValue } from '@/core/state/use_store';
import type { SimulatedPhone } from '@/platform/page/phone';

const subscribe = (listener: () => void) => {
  window.addEventListener('resize', listener);
  return () => window.removeEventListener('resize', listener);
};

/** The edge around the screen and the air around the phone. */
const edge = 11;
const air = 16;
/** A window as low as this has no room for an upright phone. */
const lowest = 500;

/** How the window lies where it is the phone itself; undefined where a phone is drawn in it. */
export const useHeldOrientation = () =>
  useSyncExternalStore(subscribe, () => {
    const { innerWidth: across, innerHeight: down } = window;
    if (across < 600) return 'portrait';
    return down < lowest ? 'landscape' : undefined;
  });

/** The narrowest phone for which the client is made. */
const narrowest = 320;

/** How far somebody has enlarged the whole page; a window is hardly wider than what it shows. */
const zoomOfBrowser = () => Math.round((window.outerWidth / window.innerWidth) * 20) / 20;

/** How much larger than usual the browser is asked to write. The root's own size is a measure of the design. */
const wordSize = () => {
  const { head } = document;
  head.style.fontSize = 'medium';
  return Math.max(1, Number.parseFloat(getComputedStyle(head).fontSize) / 16);
};

interface Body {
  framed: boolean;
  width: number;
  height: number;
  /** How far it is drawn smaller to fit into the window. */
  scale: number;
  /** Drawn across an upright window without a frame: whoever holds that phone turns it. */
  turned: boolean;
}

export function useBody(phone: SimulatedPhone): Body {
  const window_ = useSyncExternalStore(
    subscribe,
    () => `${window.innerWidth}×${window.innerHeight}×${zoomOfBrowser()}`,
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: to measure costs a layout, so only another window does.
  const wanted = useMemo(wordSize, [window_]);
  const lying = useValue(phone.orientation) === 'landscape';
  const [across, down, zoom] = window_.split('×').map(Number) as [number, number, number];
  // A phone that lies is too low for a frame: pages stand upright in its middle, films fill it.
  if (across >= 600 && down < lowest)
    return { framed: false, width: lying ? across : 393, height: down, scale: 1, turned: false };
  // The same width as in the tokens: from there on the phone stands in a frame.
  const framed = across >= 600;
  const [short, long] = framed ? [393, 852] : [across, down];
  const [width, height] = lying ? [long, short] : [short, long];
  if (!framed) {
    // Larger words are those of a narrower phone that is drawn larger.
    const words = lying ? 1 : Math.max(1, Math.min(wanted, across / narrowest));
    return { framed, width: width / words, height: height / words, scale: words, turned: lying && across < down };
  }
  const around = 2 * (edge + air);
  const scale = Math.min(1, across / (width + around), down / (height + around));
  // Whoever wants larger words gets them: the frame gives way, and what it would shrink again stands in the middle.
  const words = Math.min(wanted, across / short);
  if (!lying && (words > 1.05 || (scale < 1 && zoom > 1.05)))
    return { framed: false, width, height: down / words, scale: words, turned: false };
  return { framed, width, height, scale, turned: false };
}
