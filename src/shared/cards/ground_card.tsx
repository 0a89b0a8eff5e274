import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from '@/kit/widgets/icon';
import { Sailboat } from '@/kit/widgets/sailboat';
import styles from './ground_card.module.css';

interface GroundCardProps {
  /** A colour of the theme that says which page this is, such as `--money-orders`. */
  ground: `--${string}`;
  className?: string;
  children: ReactNode;
}

/** The one coloured card of a page about money or stock: white figures and the client's mark on it. */
export const GroundCard = ({ ground, className = '', children }: GroundCardProps) => (
  <section className={`${styles.card} ${className}`} style={{ background: `var(${ground})` }}>
    <Sailboat className={styles.sail} />
    {children}
  </section>
);

export interface Total {
  icon: LucideIcon;
  label: string;
  value: ReactNode;
}

interface TotalsCardProps {
  ground: `--${string}`;
  icon: LucideIcon;
  label: string;
  /** The large figure. */
  value: ReactNode;
  totals?: readonly Total[];
  /** A second figure, at the right end. */
  aside?: { label: string; value: ReactNode };
}

/** What a list comes to, over its first row. */
export const TotalsCard = ({ ground, icon, label, value, totals = [], aside }: TotalsCardProps) => (
  <GroundCard ground={ground}>
    <p className={styles.label}>
      <Icon of={icon} size={16} />
      {label}
    </p>
    <strong>{value}</strong>
    {aside && (
      <p className={styles.aside}>
        {aside.label}
        <b>{aside.value}</b>
      </p>
    )}
    {totals.length > 0 && (
      <ul className={styles.totals}>
        {totals.map((one) => (
          <li key={one.label}>
            <b>
              <Icon of={one.icon} size={14} />
              {one.value}
            </b>
            {one.label}
          </li>
        ))}
      </ul>
    )}
  </GroundCard>
);
