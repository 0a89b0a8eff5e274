import type { CSSProperties, ReactNode } from 'react';
import { Skeleton, SkeletonLoader } from '../widgets/skeleton';
import rowStyles from './rows.module.css';
import styles from './rows_on_the_way.module.css';

interface RowsOnTheWayProps {
  columns: number;
  /** The height of a row, in design units. */
  estimate: number;
  /** The gaps and margins of the rows that come. */
  className: string;
  /** What one looks like; a card unless given. */
  row?: ReactNode;
}

/** From here on a row has something below its first words, and from there on a picture. */
const withMore = 110;
const withPicture = 200;
/** A cell that is higher is a picture that carries its words. */
const upright = 250;
/** About the height of a phone. */
const screen = 800;

/** What stands for the rows that a list waits for, in their places and of their size. */
export function RowsOnTheWay({ columns, estimate, className, row }: RowsOnTheWayProps) {
  const measures = { '--columns': columns, '--estimate': estimate } as CSSProperties;
  return (
    <Skeleton className={`${rowStyles.rows} ${styles.rows} ${className}`} style={measures}>
      {Array.from({ length: Math.ceil(screen / estimate) * columns }, (_, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
        <div key={at} className={styles.row}>
          {row ?? (columns > 1 ? <Cell estimate={estimate} /> : <Card estimate={estimate} />)}
        </div>
      ))}
    </Skeleton>
  );
}

const Cell = ({ estimate }: { estimate: number }) => (
  <div className={styles.cell}>
    <i className={styles.picture} />
    {estimate <= upright && (
      <div className={styles.words}>
        <div>
          <SkeletonLoader width={130} height={14} />
          <SkeletonLoader width={80} height={10} />
        </div>
      </div>
    )}
  </div>
);

const Card = ({ estimate }: { estimate: number }) => (
  <div className={styles.card}>
    <div className={styles.words}>
      <SkeletonLoader width={40} height={40} radius={12} />
      <div>
        <SkeletonLoader width={130} height={14} />
        <SkeletonLoader width={80} height={10} />
      </div>
      {estimate < withPicture && <SkeletonLoader width={48} height={14} />}
    </div>
    {estimate >= withPicture && <i className={styles.picture} />}
    {estimate >= withMore && estimate < withPicture && <SkeletonLoader height={28} radius={8} />}
  </div>
);
