import type { ButtonHTMLAttributes, MouseEvent, ReactNode } from 'react';
import styles from './button.module.css';
import { Spinner } from './spinner';

interface ButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** One `main` button per view; a second action is `line`, a third `plain`. */
  look?: 'main' | 'line' | 'tint' | 'plain';
  size?: 'large' | 'middle' | 'small';
  wide?: boolean;
  /** Shows that the work has begun and takes no further taps. */
  busy?: boolean;
  children: ReactNode;
}

/** Words alone end in "…" where they find no room; a `bdi`, since pages have styles for the `span`s around a button. */
const isText = (children: ReactNode): boolean =>
  Array.isArray(children) ? children.every(isText) : typeof children === 'string' || typeof children === 'number';

export function Button({
  look = 'main',
  size = 'large',
  wide,
  busy,
  disabled,
  className,
  children,
  ...rest
}: ButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      disabled={disabled || busy}
      aria-busy={busy}
      className={`${styles.button} ${styles[look]} ${styles[size]} ${wide ? styles.wide : ''} ${busy ? styles.busy : ''} ${className ?? ''}`}
    >
      {busy && <Spinner size={size === 'small' ? 14 : 18} className={styles.spinner} />}
      {isText(children) ? <bdi className={styles.text}>{children}</bdi> : children}
    </button>
  );
}

interface IconButtonProps extends ButtonHTMLAttributes<HTMLButtonElement> {
  /** What a screen reader says. */
  label: string;
  /** The field that is being typed into keeps the focus, and the keyboard with it. */
  keepsFocus?: boolean;
}

/** A tap area of at least 44 around an icon. */
export function IconButton({ label, keepsFocus, className, children, ...rest }: IconButtonProps) {
  const press = keepsFocus ? (event: MouseEvent) => event.preventDefault() : undefined;
  return (
    <button
      type="button"
      aria-label={label}
      onMouseDown={press}
      {...rest}
      className={`${styles.icon} ${className ?? ''}`}
    >
      {children}
    </button>
  );
}
