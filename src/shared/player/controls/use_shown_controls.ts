import { useCallback, useEffect, useState } from 'react';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useStore } from '@/core/state/use_store';

const staysFor = 3_000;

/** Controls go by themselves while the film plays, and stay while it does not. */
export function useShownControls(core: VideoCore) {
  const isMoving = useStore(core, ({ state }) => state === 'playing' || state === 'buffering' || state === 'loading');
  const [isShown, setShown] = useState(false);
  /** Counts what the person does, so that each touch starts the time anew. */
  const [touches, setTouches] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each touch starts the time anew
  useEffect(() => {
    if (!isShown || !isMoving) return;
    const timer = setTimeout(() => setShown(false), staysFor);
    return () => clearTimeout(timer);
  }, [isShown, isMoving, touches]);

  const touch = useCallback(() => setTouches((count) => count + 1), []);
  return { isShown, setShown, touch };
}
