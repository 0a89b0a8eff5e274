/*
 * Draws a row of tabs whose choice belongs to the caller: a tap only reports its value, and the
 * mark moves once a new chosen comes in. Tapping the chosen tab reports nothing.
 */
import styles from './pill_tabs.module.css';

interface PillTabsProps<T extends string | number> {
  /**
   * Values double as React keys, so no two may be equal.
   */
  choices: readonly { value: T; label: string }[];
  chosen: T;
  onChoose: (value: T) => void;
  className?: string;
}

/** A few lists of equal rank, one of which is shown. */
export const PillTabs = <T extends string | number>({
  choices,
  chosen,
  onChoose,
  className = '',
}: PillTabsProps<T>) => (
  <div role="tablist" className={`${styles.tabs} ${className}`}>
    {choices.map(({ value, label }) => (
      <button
        key={value}
        type="button"
        role="tab"
        aria-selected={value === chosen}
        onClick={() => value !== chosen && onChoose(value)}
      >
        {label}
      </button>
    ))}
  </div>
);
