import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { useStore } from '@/core/state/use_store';
import type { VideoCore } from './video_core';
import styles from './video_surface.module.css';

interface VideoSurfaceProps {
  core: VideoCore;
  /** `cover` fills the box and cuts what does not fit. */
  fit?: 'contain' | 'cover';
  /** Stands there until the first picture does. */
  placeholder?: ReactNode;
}

/** The place where a film is seen. Its player stands still while nobody can see it. */
export function VideoSurface({ core, fit = 'contain', placeholder }: VideoSurfaceProps) {
  const box = useRef<HTMLDivElement>(null);
  const visibility = useVisibilityNotifier();
  const hasPicture = useStore(core, (value) => value.hasPicture);

  useLayoutEffect(() => core.places.show(box.current!, visibility), [core, visibility]);

  return (
    <div className={styles.surface}>
      <div ref={box} className={styles.box} data-fit={fit} />
      {!hasPicture && placeholder && <div className={styles.placeholder}>{placeholder}</div>}
    </div>
  );
}
