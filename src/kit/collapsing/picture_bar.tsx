import { type ReactNode, useEffect } from 'react';
import { useEntry } from '@/core/router/page';
import { BackButton } from '../widgets/back_button';
import styles from './collapsing.module.css';

interface PictureBarProps {
  title: ReactNode;
  /** `IconButton`s at the right end. */
  actions?: ReactNode;
  /** The picture has gone: the bar takes ground and title. */
  gone: boolean;
}

/** A page's bar that lies on a picture; the page around it is its frame. */
export function PictureBar({ title, actions, gone }: PictureBarProps) {
  const entry = useEntry();
  useEffect(() => {
    entry.barIcons.value = gone ? undefined : 'light';
  }, [entry, gone]);
  return (
    <header className={`${styles.bar} ${gone ? styles.gone : ''}`}>
      <BackButton />
      <h1>{title}</h1>
      <div className={styles.actions}>{actions}</div>
    </header>
  );
}
