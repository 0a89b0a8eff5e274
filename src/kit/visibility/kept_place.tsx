import { type ReactNode, useEffect, useRef, useState } from 'react';
import styles from './kept_place.module.css';
import { useVisibleFraction } from './visibility';

interface KeptPlaceProps {
  /** It is not known yet whether there will be something. */
  isComing: boolean;
  isFull: boolean;
  /** Gives the place its size, margins and corners. */
  className: string;
  children: () => ReactNode;
}

/**
 * A place between other things for what may come later. It stands already while that is on its way, so that nothing
 * moves under a finger when it arrives.
 */
export function KeptPlace({ isComing, isFull, className, children }: KeptPlaceProps) {
  const [stands, setStands] = useState(isComing);
  if (isFull && !stands) setStands(true);
  if (!stands) return null;
  return <div className={className}>{isFull ? children() : <Empty leave={() => !isComing && setStands(false)} />}</div>;
}

/** A place for which nothing came goes when nobody sees it. */
function Empty({ leave }: { leave: () => void }) {
  const place = useRef<HTMLDivElement>(null);
  const [isSeen, setSeen] = useState(false);
  useVisibleFraction(place, (fraction) => setSeen(fraction > 0));
  useEffect(() => {
    if (!isSeen) leave();
  }, [isSeen, leave]);
  return <div ref={place} className={styles.empty} />;
}
