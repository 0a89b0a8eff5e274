import { type CSSProperties, memo, type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { identityOf } from '@/domain/identity';
import { watchNearness } from '../pictures/near_screen';
import { useWasNear } from '../visibility/use_was_near';
import { blocksOf } from './blocks';
import styles from './rows.module.css';

/** What a block of rows is high at most, in design units, unless a single row is higher. */
const blockHeight = 450;
/** The height of a phone's screen. */
const screen = 852;

interface RowsProps<Row> {
  place: RefObject<HTMLDivElement | null>;
  rows: readonly Row[];
  keyOf: (row: Row) => string | number;
  draw: (row: Row, index: number) => ReactNode;
  columns: number;
  /** The height of a row that was not drawn yet, in design units. */
  estimate: number;
  className: string;
  /** A screenful is drawn at once, where others bring the first of them sooner. */
  isWhole: boolean;
}

/**
 * The rows of a list, however many there are. They stand in blocks, each drawn when it first comes near the screen
 * and kept from then on, so that neither a long answer nor a long way through the list costs a noticeable moment.
 */
export function Rows<Row>({ place, rows, keyOf, draw, columns, estimate, className, isWhole }: RowsProps<Row>) {
  const keys = rows.map((row) => identityOf(row, keyOf(row)));
  const blockOf = useRef<ReadonlyMap<string | number, number>>(undefined);
  const before = blockOf.current;
  const size = columns * Math.max(1, Math.floor(blockHeight / estimate));
  // In a grid every row moves by a cell when one comes or goes.
  const blocks = blocksOf(keys, size, columns === 1 ? before : undefined);
  useEffect(() => {
    blockOf.current = new Map(blocks.flatMap(({ id, start, end }) => keys.slice(start, end).map((key) => [key, id])));
  });
  // What only follows them, or takes the place of them all, is there at once.
  const hasChanged =
    before !== undefined &&
    [...before.keys()].some((key, at) => key !== keys[at]) &&
    keys.some((key) => before.has(key));
  const inSight = (columns * screen) / estimate;
  const stood = hasChanged && place.current ? topsOf(rowsInSight(place.current)) : undefined;
  const isTop = stood && isTopInSight(place.current!);
  useLayoutEffect(() => {
    if (stood) moveRows(place.current!, stood, before!, isTop!);
  });
  return (
    <div
      ref={place}
      className={`${styles.rows} ${className}`}
      style={{ '--estimate': estimate, '--columns': columns } as CSSProperties}
    >
      {blocks.map(({ id, start, end }) => (
        <Block
          key={id}
          isInSight={start === 0 || ((isWhole || hasChanged) && start < inSight)}
          lines={Math.ceil((end - start) / columns)}
        >
          {() =>
            rows
              .slice(start, end)
              .map((row, at) => (
                <RowView
                  key={keys[start + at]}
                  id={keys[start + at]!}
                  row={row}
                  index={start + at}
                  draw={draw as (row: unknown, index: number) => ReactNode}
                />
              ))
          }
        </Block>
      ))}
    </div>
  );
}

const blocksInSight = (list: HTMLElement) =>
  [...list.children].filter((block) => {
    const { top, bottom } = block.getBoundingClientRect();
    return bottom > 0 && top < innerHeight;
  }) as HTMLElement[];

const rowsOf = (block: HTMLElement) => [...block.children] as HTMLElement[];

export const rowsInSight = (list: HTMLElement) => blocksInSight(list).flatMap(rowsOf);

const topsOf = (rows: readonly HTMLElement[]) =>
  new Map(rows.map((row) => [row.dataset.row, row.getBoundingClientRect().top]));

/** Otherwise what comes above those in sight does not move them. */
function isTopInSight(list: HTMLElement): boolean {
  const first = list.firstElementChild?.firstElementChild;
  const view = list.closest('[data-list]');
  return first && view ? first.getBoundingClientRect().bottom > view.getBoundingClientRect().top : false;
}

/**
 * Rows move up to where one was taken out, and down to make room for one that comes between them, which appears once
 * there is room.
 */
function moveRows(
  list: HTMLElement,
  stood: ReadonlyMap<string | undefined, number>,
  before: ReadonlyMap<string | number, number>,
  isTop: boolean,
): void {
  const names = new Set([...before.keys()].map(String));
  // A block that comes into sight is about to be drawn.
  const moving = blocksInSight(list).flatMap((block) => (block.children.length > 0 ? rowsOf(block) : block));
  const rows = moving.map((row) => {
    const name = row.dataset.row;
    const isNew = name !== undefined && !names.has(name);
    // Out of sight means further down.
    const from = isNew ? undefined : (stood.get(name) ?? Number.POSITIVE_INFINITY);
    return { row, from, to: row.getBoundingClientRect().top };
  });
  const hasComeUp = rows.map(({ from = 0 }, at) => rows.slice(at + 1).some((next) => from > (next.from ?? from)));
  // In a new order they would all cross each other.
  if (hasComeUp.filter(Boolean).length > 1) return;
  let way = 0;
  rows.forEach(({ row, from, to }, at) => {
    if (from === undefined || hasComeUp[at]) {
      const timing = { duration: 200, delay: 140, easing: 'ease-out', fill: 'backwards' } as const;
      row.animate([{ opacity: 0 }, { opacity: 1 }], timing);
      return;
    }
    // One that was further down comes along with those above it.
    if (from < Number.POSITIVE_INFINITY) way = from - to;
    if (way > 0 || (way < 0 && isTop))
      row.animate([{ translate: `0 ${way}px` }, { translate: '0 0' }], { duration: 300, easing: 'ease-out' });
  });
}

function Block({ isInSight, lines, children }: { isInSight: boolean; lines: number; children: () => ReactNode }) {
  const place = useRef<HTMLDivElement>(null);
  const isDrawn = useWasNear(place, isInSight);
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
  draw: (row: unknown, index: number) => ReactNode;
}

const RowView = memo(({ id, row, index, draw }: RowViewProps) => (
  <div data-row={id} className={styles.row}>
    {draw(row, index)}
  </div>
));
