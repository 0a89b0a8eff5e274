import {
  type CSSProperties,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useEntry, useVisibilityNotifier } from '@/core/router/page';
import { type PagerEdge, PagerMotion } from './pager_motion';
import styles from './vertical_pager.module.css';

export interface VerticalPagerHandle {
  /** Goes to a neighbour as a swipe does; false where there is none. */
  step(way: 1 | -1): boolean;
}

interface VerticalPagerProps<T> {
  ref?: Ref<VerticalPagerHandle>;
  items: readonly T[];
  keyOf: (item: T) => string | number;
  /** The chosen page. Another one than the pager chose itself is shown without a motion. */
  index: number;
  onChoose: (index: number) => void;
  /** Pulled over the first or last page and let go. */
  onPull?: (edge: PagerEdge) => void;
  /** A finger draws a neighbour into sight; 0 once it has let go. */
  onAim?: (way: -1 | 0 | 1) => void;
  /** Drawn for the chosen page and its neighbours; keep the function the same between two drawings. */
  page: (item: T, isChosen: boolean) => ReactNode;
  label: string;
}

const isWriting = (target: EventTarget | null) =>
  target instanceof HTMLElement && (target.isContentEditable || /^(INPUT|TEXTAREA)$/.test(target.tagName));

/** Full-screen pages one below the other: by finger, mouse, wheel, trackpad and arrow keys, one at a time. */
export function VerticalPager<T>({
  ref,
  items,
  keyOf,
  index,
  onChoose,
  onPull,
  onAim,
  page,
  label,
}: VerticalPagerProps<T>) {
  const view = useRef<HTMLDivElement>(null);
  const column = useRef<HTMLDivElement>(null);
  const motion = useRef<PagerMotion>(undefined);
  const visibility = useVisibilityNotifier();
  const entry = useEntry();
  /** What is in sight beside the chosen page while the column moves. */
  const [sight, setSight] = useState({ first: index, last: index });
  const latest = useRef({ items, index, onChoose, onPull, onAim });
  useLayoutEffect(() => {
    latest.current = { items, index, onChoose, onPull, onAim };
  });

  useLayoutEffect(() => {
    const one = new PagerMotion(view.current!, column.current!, latest.current.index, {
      count: () => latest.current.items.length,
      onChoose(index) {
        setSight(one.inSight);
        latest.current.onChoose(index);
      },
      onRest: () => setSight((before) => same(before, one.inSight)),
      onPull: (edge) => latest.current.onPull?.(edge),
      onAim: (way) => latest.current.onAim?.(way),
    });
    motion.current = one;
    return () => one.end();
  }, []);

  useLayoutEffect(() => {
    if (motion.current!.index === index) return;
    motion.current!.jump(index);
    setSight({ first: index, last: index });
  }, [index]);

  useLayoutEffect(() => {
    const press = (event: KeyboardEvent) => {
      const way = ({ ArrowDown: 1, PageDown: 1, ArrowUp: -1, PageUp: -1 } as const)[event.key];
      if (!way || !visibility.value || !entry.isCurrent.value || event.defaultPrevented || isWriting(event.target))
        return;
      event.preventDefault();
      motion.current!.step(way);
    };
    window.addEventListener('keydown', press);
    return () => window.removeEventListener('keydown', press);
  }, [visibility, entry]);

  useImperativeHandle(ref, () => ({ step: (way) => motion.current!.step(way) }));

  const first = Math.max(0, Math.min(sight.first, index - 1));
  const shown = items.slice(first, Math.max(sight.last, index + 1) + 1);
  return (
    <div ref={view} className={styles.view} role="feed" aria-label={label}>
      <div ref={column} className={styles.column}>
        {shown.map((item, at) => {
          const place = first + at;
          return (
            <div
              key={keyOf(item)}
              className={styles.page}
              style={{ '--place': place } as CSSProperties}
              data-chosen={place === index || undefined}
              inert={place !== index}
            >
              {page(item, place === index)}
            </div>
          );
        })}
      </div>
    </div>
  );
}

type Sight = { first: number; last: number };
const same = (before: Sight, now: Sight) => (before.first === now.first && before.last === now.last ? before : now);
