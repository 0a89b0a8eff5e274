import type { CSSProperties } from 'react';
import { Skeleton, SkeletonLoader } from '../widgets/skeleton';
import rowStyles from './rows.module.css';
import styles from './rows_on_the_way.module.css';

interface RowsOnTheWayProps {
  columns: number;
  /** The height of a row, in design units. */
  estimate: number;
  /** The gaps and margins of the rows that come. */
  className: string;
}

/** From here on a row has something below its first words, and from there on a picture. */
const withMore = 110;
const withPicture = 200;
/** A cell that is higher is a picture that carries its words. */
const upright = 250;
/** About the height of a phone. */
const screen = 800;

/** Cards in the place and the size of those that a list waits for. */
export function RowsOnTheWay({ columns, estimate, className }: RowsOnTheWayProps) {
  const isCell = columns > 1;
  const isPicture = isCell && estimate > upright;
  const measures = { '--columns': columns, '--estimate': estimate } as CSSProperties;
  return (
    <Skeleton className={`${rowStyles.rows} ${styles.rows} ${className}`} style={measures}>
      {Array.from({ length: Math.ceil(screen / estimate) * columns }, (_, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
        <div key={at} className={isCell ? styles.cell : styles.card}>
          {isCell && <i className={styles.picture} />}
          {!isPicture && (
            <div className={styles.words}>
              {!isCell && <SkeletonLoader width={40} height={40} radius={12} />}
              <div>
                <SkeletonLoader width={130} height={14} />
                <SkeletonLoader width={80} height={10} />
              </div>
              {!isCell && estimate < withPicture && <SkeletonLoader width={48} height={14} />}
            </div>
          )}
          {!isCell && estimate >= withPicture && <i className={styles.picture} />}
          {!isCell && estimate >= withMore && estimate < withPicture && <SkeletonLoader height={28} radius={8} />}
        </div>
      ))}
    </Skeleton>
  );
}
