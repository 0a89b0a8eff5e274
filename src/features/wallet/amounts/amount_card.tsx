import type { ReactNode } from 'react';
import { Button } from '@/kit/widgets/button';
import { Card } from '@/kit/widgets/rows';
import { SumInput } from '@/shared/money/sum_input';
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
  decimals,
  testId,
  children,
}: AmountCardProps) => (
  <Card className={styles.card}>
    <h3>{title}</h3>
    <label className={styles.sum}>
      ¥
      <SumInput aria-label={title} decimals={decimals} value={value} data-testid={testId} onChange={onChange} />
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
