import { type ReactNode, useEffect, useState } from 'react';
import styles from './arrival.module.css';

interface ArrivalProps {
  isComing: boolean;
  /** Stands in its place until then, with the places and heights of what comes. */
  soon: ReactNode;
  /** Fills the room that is left, however little it holds. */
  fills?: boolean;
  /** Nobody has seen it wait: it is there at once. */
  isUnseen?: boolean;
  children: () => ReactNode;
}

/** Milliseconds, as the style sheet says too. */
const fadesIn = 200;

/** What is on its way fades in over what stood for it, which is as high as it is from then on. */
export function Arrival({ isComing, soon, fills, isUnseen, children }: ArrivalProps) {
  const [hasSoon, setHasSoon] = useState(isComing);
  if (isComing && !hasSoon) setHasSoon(true);
  if (!isComing && hasSoon && isUnseen) setHasSoon(false);
  useEffect(() => {
    if (isComing) return;
    const timer = setTimeout(() => setHasSoon(false), fadesIn);
    return () => clearTimeout(timer);
  }, [isComing]);
  const isArriving = hasSoon && !isComing;
  return (
    <div className={isArriving ? `${styles.arriving} ${fills ? styles.fills : ''}` : styles.plain}>
      {hasSoon && (
        <div className={isComing ? styles.plain : styles.leaving} aria-hidden={!isComing}>
          {soon}
        </div>
      )}
      {!isComing && <div className={isArriving ? styles.coming : styles.plain}>{children()}</div>}
    </div>
  );
}
