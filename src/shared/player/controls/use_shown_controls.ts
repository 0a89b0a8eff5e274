import { type FocusEvent, useCallback, useEffect, useState } from 'react';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useStore } from '@/core/state/use_store';

const staysFor = 3_000;

/** Controls go by themselves while the film plays, and stay while it does not or while a key has brought them the focus. */
export function useShownControls(core: VideoCore) {
  const isMoving = useStore(core, ({ state }) => state === 'playing' || state === 'buffering' || state === 'loading');
  const [isShown, setShown] = useState(false);
  const [isFocused, setFocused] = useState(false);
  /** Counts what the person does, so that each touch starts the time anew. */
  const [touches, setTouches] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each touch starts the time anew
  useEffect(() => {
    if (!isShown || !isMoving) return;
    const timer = setTimeout(() => setShown(false), staysFor);
    return () => clearTimeout(timer);
  }, [isShown, isMoving, touches]);

  const touch = useCallback(() => setTouches((count) => count + 1), []);
  const focus = {
    onFocus: ({ target }: FocusEvent) => setFocused(target.matches(':focus-visible')),
    onBlur: () => setFocused(false),
  };
  return { isShown: isShown || isFocused, setShown, touch, focus };
}
