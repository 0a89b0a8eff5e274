import type { ReactNode, Ref } from 'react';
import { BackButton } from './back_button';
import styles from './scaffold.module.css';

interface ScaffoldProps {
  title?: ReactNode;
  /** At the bar's right end. */
  actions?: ReactNode;
  /** Under the bar, above what scrolls. */
  header?: ReactNode;
  /** Stays at the lower edge. */
  footer?: ReactNode;
  /** The quieter ground of profile, wallet and settings. */
  account?: boolean;
  /** False for a page that brings its own scrolling list. */
  scrolls?: boolean;
  scroller?: Ref<HTMLDivElement>;
  onBack?: () => void;
  /** `cross`: the page is left without what it is for. `none`: it stands in a tab, with nothing to go back to. */
  leave?: 'arrow' | 'cross' | 'none';
  children: ReactNode;
}

/** A page with its bar, its way back and its one scrolling area. */
export function Scaffold({
  title,
  actions,
  header,
  footer,
  account,
  scrolls = true,
  scroller,
  onBack,
  leave = 'arrow',
  children,
}: ScaffoldProps) {
  return (
    <div className={`${styles.page} ${account ? styles.account : ''}`}>
      <header className={styles.bar}>
        {leave === 'none' ? <span /> : <BackButton cross={leave === 'cross'} onClick={onBack} />}
        <h1>{title}</h1>
        <div className={styles.actions}>{actions}</div>
      </header>
      {header}
      <div ref={scroller} className={scrolls ? styles.scroll : styles.fill}>
        {children}
      </div>
      {footer && <footer className={styles.footer}>{footer}</footer>}
    </div>
  );
}

interface BarActionProps {
  /** `red` for the one thing to do next, or for money. */
  look?: 'quiet' | 'plain' | 'red';
  disabled?: boolean;
  onPress: () => void;
  children: ReactNode;
}

/** A few words at the bar's right end that lead somewhere. */
export const BarAction = ({ look = 'quiet', disabled, onPress, children }: BarActionProps) => (
  <button type="button" className={`${styles.action} ${styles[look] ?? ''}`} disabled={disabled} onClick={onPress}>
    {children}
  </button>
);
