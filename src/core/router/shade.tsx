import { useLayoutEffect, useRef } from 'react';
import type { Darkness } from './navigator';
import styles from './navigator_view.module.css';
import { pulled } from './transitions';

/**
 * Dims a page beneath its dialogs and sheets: one shade for all of them, which stays while one gives way to the next,
 * and leaves with a sheet that is pulled away.
 */
export function Shade({ dark, rest, showsAfter }: Darkness) {
  const shade = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const { style } = shade.current!;
    const follow = () => {
      const { by, height } = pulled.value;
      const isHeld = by > 0 && dark > 0;
      style.transition = isHeld ? 'none' : '';
      style.opacity = String(isHeld ? dark - (dark - rest) * Math.min(1, by / height) : dark);
    };
    follow();
    return pulled.subscribe(follow);
  }, [dark, rest]);
  return <div ref={shade} data-shade className={styles.shade} style={{ transitionDelay: `${showsAfter}ms` }} />;
}
