import { ChevronLeft } from 'lucide-react';
import { type ReactNode, useEffect } from 'react';
import { navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import styles from './collapsing.module.css';

interface PictureBarProps {
  title: ReactNode;
  /** `IconButton`s at the right end. */
  actions?: ReactNode;
  /** The picture has gone: the bar takes ground and title. */
  gone: boolean;
  onBack?: () => void;
}

/** A page's bar that lies on a picture; the page around it is its frame. */
export function PictureBar({ title, actions, gone, onBack }: PictureBarProps) {
  const entry = useEntry();
  useEffect(() => {
    entry.barIcons.value = gone ? undefined : 'light';
  }, [entry, gone]);
  return (
    <header className={`${styles.bar} ${gone ? styles.gone : ''}`}>
      <IconButton label="返回" onClick={onBack ?? (() => void navigator.back())}>
        <Icon of={ChevronLeft} size={24} />
      </IconButton>
      <h1>{title}</h1>
      <div className={styles.actions}>{actions}</div>
    </header>
  );
}
