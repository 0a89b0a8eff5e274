import { useLayoutEffect, useRef } from 'react';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './film_on_its_way.module.css';

/** When the last wait began, and when its sign went. */
const last = { began: 0, ended: Number.NEGATIVE_INFINITY };

/** Says that a film is looked for, or waits for more of itself. */
export function FilmOnItsWay() {
  const sign = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const now = performance.now();
    // First its page is looked for, then its record, then the film: to whoever waits that is one wait.
    if (now - last.ended > 50) last.began = now;
    for (const fade of sign.current!.getAnimations()) fade.currentTime = now - last.began;
    return () => {
      last.ended = performance.now();
    };
  }, []);
  return (
    <div ref={sign} className={styles.wait} role="status" aria-label="加载中">
      <Spinner size={32} />
    </div>
  );
}
