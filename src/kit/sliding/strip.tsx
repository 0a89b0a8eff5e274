import { type ReactNode, useEffect, useRef } from 'react';
import { dragWithMouse } from './drag_scroll';
import styles from './strip.module.css';

/** Things side by side that scroll past the edge of the page. */
export function Strip({ className = '', children }: { className?: string; children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => dragWithMouse(row.current!), []);
  return (
    <div ref={row} className={`${styles.strip} ${className}`} data-no-swipe>
      {children}
    </div>
  );
}
