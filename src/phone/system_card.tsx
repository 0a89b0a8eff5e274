import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from '@/kit/widgets/icon';
import styles from './system_question.module.css';

interface SystemCardProps {
  icon?: LucideIcon;
  title: string;
  text?: ReactNode;
  /** A tap beside the card; without it the question waits for an answer. */
  onDismiss?: () => void;
  /** From the quiet one to the one that goes on. */
  actions: { label: string; press: () => void }[];
  children?: ReactNode;
}

/** A question of the phone's own system. */
export const SystemCard = ({ icon, title, text, onDismiss, actions, children }: SystemCardProps) => (
  <>
    {onDismiss ? (
      <button type="button" className={styles.barrier} aria-label="关闭" tabIndex={-1} onClick={onDismiss} />
    ) : (
      <div className={styles.barrier} />
    )}
    <div className={styles.card} role="dialog" aria-modal aria-label={title}>
      {icon && (
        <span className={styles.symbol}>
          <Icon of={icon} size={24} />
        </span>
      )}
      <h2>{title}</h2>
      {text && <p>{text}</p>}
      {children}
      <div className={styles.buttons}>
        {actions.map(({ label, press }, at) => (
          <button
            type="button"
            key={label}
            className={at === actions.length - 1 && at > 0 ? styles.first : undefined}
            onClick={press}
          >
            {label}
          </button>
        ))}
      </div>
    </div>
  </>
);
