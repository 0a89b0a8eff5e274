import type { ReactNode } from 'react';
import { price } from '@/shared/money/money';
import styles from './amounts_grid.module.css';

interface AmountsGridProps {
  /** In fen, in the order in which they stand, three to a row. */
  amounts: readonly number[];
  chosen: number | undefined;
  onChoose: (amount: number) => void;
  isOff?: (amount: number) => boolean;
  /** Over the amount, such as what comes on top of it. */
  note?: (amount: number) => ReactNode;
}

/** Sums of money to choose from. */
export const AmountsGrid = ({ amounts, chosen, onChoose, isOff, note }: AmountsGridProps) => (
  <div className={`${styles.amounts} ${note ? styles.noted : ''}`} role="radiogroup" aria-label="金额">
    {amounts.map((amount) => (
      // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
      <button
        key={amount}
        type="button"
        role="radio"
        aria-checked={amount === chosen}
        disabled={isOff?.(amount)}
        onClick={() => onChoose(amount)}
      >
        {note && <small>{note(amount)}</small>}
        <b>¥{price(amount)}</b>
      </button>
    ))}
  </div>
);
