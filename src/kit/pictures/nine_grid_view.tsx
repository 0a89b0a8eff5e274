import type { CSSProperties, ReactNode } from 'react';
import styles from './nine_grid_view.module.css';

interface NineGridViewProps {
  count: number;
  /** In design units. */
  spacing?: number;
  cell: (index: number) => ReactNode;
}

/** Up to nine square cells: one, two and four take half the width each, all others a third. */
export function NineGridView({ count, spacing = 4, cell }: NineGridViewProps) {
  const columns = [1, 2, 4].includes(count) ? 2 : 3;
  return (
    <div className={styles.grid} style={{ '--columns': columns, '--spacing': spacing } as CSSProperties}>
      {Array.from({ length: Math.min(count, 9) }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: cells are known by their place.
        <div key={index} className={styles.cell}>
          {cell(index)}
        </div>
      ))}
    </div>
  );
}
