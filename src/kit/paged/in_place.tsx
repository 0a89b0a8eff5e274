import { createContext, type ReactNode, useContext, useEffect, useLayoutEffect, useRef, useState } from 'react';
import styles from './in_place.module.css';
import { aMoment } from './paged_list';

/** Says that there is something to show; undefined for a list that is seen. */
const Unseen = createContext<(() => void) | undefined>(undefined);

interface InPlaceProps {
  /** Names the list that is wanted. */
  of: string | number;
  children: ReactNode;
}

/** One of several lists: another one takes its place once it has something to show, though not later than after a moment. */
export function InPlace({ of, children }: InPlaceProps) {
  const [shown, setShown] = useState(of);
  const former = useRef<ReactNode>(undefined);
  const isWaiting = of !== shown;
  useLayoutEffect(() => {
    if (!isWaiting) former.current = children;
  });
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setShown(of), aMoment);
    return () => clearTimeout(timer);
  }, [isWaiting, of]);
  return (
    <>
      {isWaiting && (
        <div key={shown} className={styles.seen} inert>
          <Unseen value={undefined}>{former.current}</Unseen>
        </div>
      )}
      <div key={of} className={isWaiting ? styles.unseen : styles.seen}>
        <Unseen value={isWaiting ? () => setShown(of) : undefined}>{children}</Unseen>
      </div>
    </>
  );
}

/** True for a list that waits to take the place of another, which it does as soon as it is ready. */
export function useTakingPlace(isReady: boolean): boolean {
  const take = useContext(Unseen);
  useLayoutEffect(() => {
    if (isReady) take?.();
  }, [isReady, take]);
  return take !== undefined;
}
