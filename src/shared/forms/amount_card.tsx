import type { ReactNode } from 'react';
import { Card } from '../widgets/rows';
import styles from './amount_card.module.css';

interface AmountCardProps {
  title?: string;
  /** What was typed, in yuan. */
  value: string;
  onChange: (text: string) => void;
  /** Under the line, such as "可提现: ¥120.00". */
  available?: ReactNode;
  /** Takes the whole sum. */
  all?: { text: string; run: () => void };
  /** Digits after the point; 0 for whole yuan. */
  decimals?: number;
  disabled?: boolean;
  testId?: string;
}

/** A sum of money to type, large, with what there is of it. */
export function AmountCard({
  title = '金额',
  value,
  onChange,
  available,
  all,
  decimals = 2,
  disabled,
  testId,
}: AmountCardProps) {
  const allowed = decimals > 0 ? new RegExp(`^\\d{0,9}(\\.\\d{0,${decimals}})?$`) : /^\d{0,9}$/;
  return (
    <Card className={styles.card}>
      <h3>{title}</h3>
      <label className={styles.sum}>
        ¥
        <input
          type="text"
          inputMode={decimals > 0 ? 'decimal' : 'numeric'}
          autoComplete="off"
          placeholder={decimals > 0 ? '0.00' : '0'}
          aria-label={title}
          disabled={disabled}
          value={value}
          data-testid={testId}
          onChange={({ target }) => {
            if (allowed.test(target.value)) onChange(target.value);
          }}
        />
      </label>
      {(available || all) && (
        <p className={styles.available}>
          {available}
          {all && (
            <button type="button" disabled={disabled} onClick={all.run}>
              {all.text}
            </button>
          )}
        </p>
      )}
    </Card>
  );
}
