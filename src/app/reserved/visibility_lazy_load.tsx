import { type ReactNode, useRef, useState } from 'react';
import { useVisibleFraction } from '@/kit/visibility/visibility';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './visibility_lazy_load.module.css';

interface VisibilityLazyLoadProps {
  /** In design units; the place has it until the content is drawn. */
  placeholderHeight: number;
  children: () => ReactNode;
}

/** Draws its content when it is first seen, and keeps it from then on. */
export function VisibilityLazyLoad({ placeholderHeight, children }: VisibilityLazyLoadProps) {
  const place = useRef<HTMLDivElement>(null);
  const [seen, setSeen] = useState(false);
  useVisibleFraction(place, (fraction) => {
    if (fraction > 0) setSeen(true);
  });
  return seen ? (
    <div className={styles.content}>{children()}</div>
  ) : (
    <div ref={place} className={styles.waiting} style={{ height: `calc(${placeholderHeight} * var(--dp))` }}>
      <Spinner brand />
    </div>
  );
}
