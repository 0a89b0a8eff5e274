import type { ReactNode } from 'react';
import { keepCaret, selectAll } from '@/kit/forms/caret';
import { Button } from '@/kit/widgets/button';
import { Card } from '@/kit/widgets/rows';
import { editedAmount } from '@/shared/money/money';
import styles from './amount_card.module.css';

interface AmountCardProps {
  title?: string;
  /** What was typed, in yuan. */
  value: string;
  onChange: (text: string) => void;
  /** Under the line, such as "可提现: ¥120.00". */
  available?: ReactNode;
  /** Takes the whole sum. */
  all?: { text: string; run: () => void; disabled?: boolean };
  /** Digits after the point; 0 for whole yuan. */
  decimals?: number;
  testId?: string;
  /** Sums to choose from, under the field. */
  children?: ReactNode;
}

/** A sum of money to type, large, with what there is of it. */
export const AmountCard = ({
  title = '金额',
  value,
  onChange,
  available,
  all,
  decimals = 2,
  testId,
  children,
}: AmountCardProps) => (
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
        value={value}
        data-testid={testId}
        onFocus={selectAll}
        onChange={({ target }) => {
          keepCaret(target);
          const text = editedAmount(target.value, decimals);
          if (text !== undefined) onChange(text);
        }}
      />
    </label>
    {(available || all) && (
      <div className={styles.available}>
        <p>{available}</p>
        {all && (
          <Button look="tint" size="small" disabled={all.disabled} onClick={all.run}>
            {all.text}
          </Button>
        )}
      </div>
    )}
    {children}
  </Card>
);
