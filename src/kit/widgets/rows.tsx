import { ChevronRight, type LucideIcon } from 'lucide-react';
import type { HTMLAttributes, ReactNode } from 'react';
import { Icon } from './icon';
import { IconBox } from './icon_box';
import styles from './rows.module.css';

/** Text of one line, or of a few, that ends in "…" where it finds no more room. */
export const Words = ({ lines = 1, children }: { lines?: number; children: ReactNode }) =>
  lines === 1 ? (
    <span className={styles.words}>{children}</span>
  ) : (
    <span className={styles.lines} style={{ WebkitLineClamp: lines }}>
      {children}
    </span>
  );

interface WithClass {
  className?: string;
  children: ReactNode;
}

/**
 * A name with a figure, a picture or a button beside it: the name stands in `Words` and gives way, all else stays whole.
 * `apart`: what follows the name stands at the line's end.
 */
export const NameLine = ({ apart, className, children }: WithClass & { apart?: boolean }) => (
  <p className={`${styles.nameLine} ${apart ? styles.apart : ''} ${className ?? ''}`}>{children}</p>
);

/** Several figures in a row: what finds no room there stands in the next one, whole. */
export const Figures = ({ className, children }: WithClass) => (
  <div className={`${styles.figures} ${className ?? ''}`}>{children}</div>
);

export const Card = ({ className, ...rest }: HTMLAttributes<HTMLDivElement>) => (
  <div {...rest} className={`${styles.card} ${className ?? ''}`} />
);

interface HeadingProps {
  children: ReactNode;
  /** Stands beside its words. */
  note?: ReactNode;
  more?: string;
  onMore?: () => void;
  moreTestId?: string;
}

/** The heading of a floor, with a way to see more of it. */
export const Heading = ({ children, note, more, onMore, moreTestId }: HeadingProps) => (
  <h2 className={styles.heading}>
    <Words>{children}</Words>
    {note}
    {onMore && (
      <button type="button" className={styles.more} data-testid={moreTestId} onClick={onMore}>
        {more ?? '更多'}
        <Icon of={ChevronRight} size={14} />
      </button>
    )}
  </h2>
);

interface RowProps {
  icon?: LucideIcon;
  /** Puts the icon on a ground of this colour. */
  hue?: string;
  title: ReactNode;
  /** Smaller, under the title. */
  note?: string;
  value?: ReactNode;
  onPress?: () => void;
  /** False where a tap does something here and leads nowhere. */
  leads?: boolean;
}

/** One line of a settings card: a value and a way on. */
export function Row({ icon, hue, title, note, value, onPress, leads = true }: RowProps) {
  const content = (
    <>
      {icon && hue && <IconBox of={icon} hue={hue} size={32} />}
      {icon && !hue && <Icon of={icon} />}
      <span className={styles.title}>
        {title}
        {note && <small>{note}</small>}
      </span>
      {value !== undefined && <span className={styles.value}>{value}</span>}
      {onPress && leads && <Icon of={ChevronRight} size={hue ? 18 : 16} className={styles.on} />}
    </>
  );
  return onPress ? (
    <button type="button" className={`${styles.row} ${hue ? styles.tinted : ''}`} onClick={onPress}>
      {content}
    </button>
  ) : (
    <div className={`${styles.row} ${hue ? styles.tinted : ''}`}>{content}</div>
  );
}

interface SwitchProps {
  on: boolean;
  label: string;
  disabled?: boolean;
  onChange: (on: boolean) => void;
}

export const Switch = ({ on, label, disabled, onChange }: SwitchProps) => (
  <button
    type="button"
    role="switch"
    aria-checked={on}
    aria-label={label}
    disabled={disabled}
    className={styles.switch}
    onClick={() => onChange(!on)}
  />
);
