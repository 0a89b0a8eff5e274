import { Minus, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import { Icon } from './icon';
import styles from './stepper.module.css';

interface StepperProps {
  value: number;
  most: number;
  onChange: (value: number) => void;
  /** Stands between the buttons; the number unless given. */
  children?: ReactNode;
}

/** A small number, from 1 on, that two buttons change. */
export const Stepper = ({ value, most, onChange, children }: StepperProps) => (
  <span className={styles.stepper}>
    <button type="button" aria-label="减少" disabled={value <= 1} onClick={() => onChange(value - 1)}>
      <Icon of={Minus} size={16} />
    </button>
    {children ?? <span className={styles.value}>{value}</span>}
    <button type="button" aria-label="增加" disabled={value >= most} onClick={() => onChange(value + 1)}>
      <Icon of={Plus} size={16} />
    </button>
  </span>
);
