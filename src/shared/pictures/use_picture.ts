import { type RefObject, useEffect, useRef, useState } from 'react';
import { PictureLoader } from '@/core/foundation/picture_loader';
import type { PictureSource } from '@/platform/contract/pictures';
import { watchNearness } from './near_screen';

interface Picture {
  /** What stands for the picture on the page, loaded or not. */
  box: RefObject<HTMLSpanElement | null>;
  address: string | undefined;
  failed: boolean;
  /** For an address that gave no picture: asks once more for a fresh one. */
  onError: () => void;
}

/** Loads a picture when it comes near the screen, and lets go of it when the phone runs out of memory. */
export function usePicture(source: PictureSource | undefined): Picture {
  const box = useRef<HTMLSpanElement>(null);
  const [address, setAddress] = useState(() => source && PictureLoader.known(source));
  const [failed, setFailed] = useState(!source);
  const again = useRef(false);
  // A picture never changes its source: whoever shows another one is drawn under another key.
  const [given] = useState(source);

  useEffect(() => {
    if (!given || !box.current) return;
    let near = false;
    let shown = PictureLoader.known(given) !== undefined;
    let loading: AbortController | undefined;

    const load = async () => {
      const one = new AbortController();
      loading = one;
      try {
        const found = await PictureLoader.load(given, one.signal);
        if (one.signal.aborted) return;
        shown = true;
        setFailed(false);
        setAddress(found);
      } catch {
        if (!one.signal.aborted) setFailed(true);
      }
      if (loading === one) loading = undefined;
    };
    const stopWatching = watchNearness(box.current, (now) => {
      near = now;
      if (near && !shown && !loading) void load();
      if (near) return;
      loading?.abort();
      loading = undefined;
    });
    const leave = PictureLoader.join({
      release() {
        if (near || !shown) return;
        shown = false;
        setAddress(undefined);
      },
      retry() {
        if (near && !shown && !loading) void load();
      },
    });
    return () => {
      loading?.abort();
      stopWatching();
      leave();
    };
  }, [given]);

  const onError = () => {
    if (!given || again.current) return setFailed(true);
    again.current = true;
    PictureLoader.reload(given).then(setAddress, () => setFailed(true));
  };
  return { box, address, failed, onError };
}
