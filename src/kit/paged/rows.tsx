import { type CSSProperties, memo, type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { watchNearness } from '../pictures/near_screen';
import { useWasNear } from '../visibility/use_was_near';
import styles from './rows.module.css';

/** Milliseconds in which the first rows appear. */
export const fadesIn = 200;
/** What a block of rows is high at most, in design units, unless a single row is higher. */
const blockHeight = 450;

interface RowsProps<Row> {
  place: RefObject<HTMLDivElement | null>;
  rows: readonly Row[];
  keyOf: (row: Row) => string | number;
  draw: (row: Row, index: number) => ReactNode;
  columns: number;
  /** The height of a row that was not drawn yet, in design units. */
  estimate: number;
  className: string;
}

/**
 * The rows of a list, however many there are. They stand in blocks, each drawn when it first comes near the screen
 * and kept from then on, so that neither a long answer nor a long way through the list costs a noticeable moment.
 */
export function Rows<Row>({ place, rows, keyOf, draw, columns, estimate, className }: RowsProps<Row>) {
  useEffect(() => {
    place.current?.animate([{ opacity: 0 }, { opacity: 1 }], { duration: fadesIn, easing: 'ease-out' });
  }, [place]);
  // Whatever stood here already stays as it is; only rows that come between others arrive.
  const known = useRef<ReadonlySet<string | number>>(undefined);
  const before = known.current;
  useEffect(() => {
    known.current = new Set(rows.map(keyOf));
  }, [rows, keyOf]);
  const arrives = (row: Row, index: number) => before !== undefined && index < before.size && !before.has(keyOf(row));
  const isShorter = before !== undefined && rows.length < before.size;
  const stood = isShorter && place.current ? topsOf(rowsInSight(place.current)) : undefined;
  useLayoutEffect(() => {
    if (stood) closeGaps(place.current!, stood);
  });
  const inBlock = columns * Math.max(1, Math.floor(blockHeight / estimate));
  const starts = Array.from({ length: Math.ceil(rows.length / inBlock) }, (_, block) => block * inBlock);
  return (
    <div
      ref={place}
      className={`${styles.rows} ${className}`}
      style={{ '--estimate': estimate, '--columns': columns } as CSSProperties}
    >
      {starts.map((start) => {
        const own = rows.slice(start, start + inBlock);
        return (
          <Block key={start} isFirst={start === 0} lines={Math.ceil(own.length / columns)}>
            {() =>
              own.map((row, at) => (
                <RowView
                  key={keyOf(row)}
                  id={keyOf(row)}
                  row={row}
                  index={start + at}
                  arrives={arrives(row, start + at)}
                  draw={draw as (row: unknown, index: number) => ReactNode}
                />
              ))
            }
          </Block>
        );
      })}
    </div>
  );
}

export function rowsInSight(list: HTMLElement): HTMLElement[] {
  const blocks = [...list.children].filter((block) => {
    const { top, bottom } = block.getBoundingClientRect();
    return bottom > 0 && top < innerHeight;
  });
  return blocks.flatMap((block) => [...block.children] as HTMLElement[]);
}

const topsOf = (rows: readonly HTMLElement[]) =>
  new Map(rows.map((row) => [row.dataset.row, row.getBoundingClientRect().top]));

/** Rows move up to where one was taken out. */
function closeGaps(list: HTMLElement, stood: ReadonlyMap<string | undefined, number>): void {
  const rows = rowsInSight(list);
  const tops = topsOf(rows);
  let way = 0;
  for (const row of rows) {
    const [from, to] = [stood.get(row.dataset.row), tops.get(row.dataset.row)!];
    // One that was further down comes along with those above it.
    if (from !== undefined) way = from - to;
    if (way > 0)
      row.animate([{ translate: `0 ${way}px` }, { translate: '0 0' }], { duration: 300, easing: 'ease-out' });
  }
}

function Block({ isFirst, lines, children }: { isFirst: boolean; lines: number; children: () => ReactNode }) {
  const place = useRef<HTMLDivElement>(null);
  const isDrawn = useWasNear(place, isFirst);
  const isVisible = useVisibilityNotifier();
  // What stood near the screen when its page was covered stands there again at once.
  useEffect(() => {
    const { style } = place.current!;
    return watchNearness(place.current!, (isNear) => {
      if (isNear || isVisible.value) style.contentVisibility = isNear ? 'visible' : '';
    });
  }, [isVisible]);
  return (
    <div ref={place} className={isDrawn ? styles.block : styles.waiting} style={{ '--lines': lines } as CSSProperties}>
      {isDrawn && children()}
    </div>
  );
}

interface RowViewProps {
  id: string | number;
  row: unknown;
  index: number;
  arrives: boolean;
  draw: (row: unknown, index: number) => ReactNode;
}

const RowView = memo(({ id, row, index, arrives, draw }: RowViewProps) => (
  <div data-row={id} className={`${styles.row} ${arrives ? styles.arriving : ''}`}>
    {draw(row, index)}
  </div>
));
