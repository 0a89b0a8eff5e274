import { type ReactNode, useLayoutEffect } from 'react';
import { useEntry } from '@/core/router/page';
import styles from './companion_ground.module.css';

/** What every page of the companions stands on: dark in both themes. */
export function CompanionGround({ children }: { children: ReactNode }) {
  const entry = useEntry();
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
  }, [entry]);
  return (
    <div className={styles.ground} data-theme="dark" data-section="companion">
      {children}
    </div>
  );
}
