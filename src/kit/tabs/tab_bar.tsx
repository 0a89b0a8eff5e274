import type { LucideIcon } from 'lucide-react';
import { type CSSProperties, type ReactNode, useEffect, useLayoutEffect, useRef } from 'react';
import { useValue } from '@/core/state/use_store';
import { scrollToMiddle } from '../sliding/scroll_to_middle';
import { Icon } from '../widgets/icon';
import { Words } from '../widgets/rows';
import styles from './tab_bar.module.css';
import type { TabPosition } from './tab_position';

export interface Tab {
  label: string;
  /** Tells tabs of the same name apart. */
  id?: string | number;
  /** Among channels only the chosen one shows it. */
  icon?: LucideIcon;
  testId?: string;
}

interface TabBarProps {
  at: TabPosition;
  tabs: readonly Tab[];
  /** `chips` for channels, `line` for the tabs of a page, `segments` for two or three equal ones, `small` in a heading. */
  look?: 'chips' | 'line' | 'segments' | 'small';
  /** Called before the tab is chosen; `again` when it already was. */
  onTap?: (index: number, again: boolean) => void;
  /** Stands between the tabs, after the one with this index. */
  between?: { after: number; view: ReactNode };
}

/** Tabs whose colours, sizes and line follow the swipe of their panels. */
export function TabBar({ at, tabs, look = 'line', onTap, between }: TabBarProps) {
  const bar = useRef<HTMLDivElement>(null);
  const index = useValue(at.index);
  const hasMover = look === 'line' || look === 'segments';

  useLayoutEffect(() => {
    const element = bar.current!;
    const buttons = [...element.querySelectorAll<HTMLElement>('[role="tab"]')].slice(0, tabs.length);
    const colour = () => {
      for (const [place, button] of buttons.entries()) button.style.setProperty('--t', String(at.share(place)));
    };
    const line = () => {
      if (hasMover) placeLine(element, buttons, at.value);
    };
    colour();
    // It also calls before the first picture; to measure now would cost a layout of its own.
    const size = new ResizeObserver(line);
    size.observe(element);
    const stop = at.subscribe(() => {
      colour();
      line();
    });
    return () => {
      size.disconnect();
      stop();
    };
  }, [at, hasMover, tabs]);

  const last = useRef(0);
  useEffect(() => {
    // A bar begins with its first tab in sight.
    const isThere = index === 0 && last.current === 0;
    last.current = index;
    if (isThere) return undefined;
    const chosen = bar.current!.querySelectorAll<HTMLElement>('[role="tab"]')[index];
    return chosen && index < tabs.length ? scrollToMiddle(bar.current!, chosen) : undefined;
  }, [index, tabs]);

  const buttons = tabs.map(({ label, id, icon, testId }, place) => (
    <button
      key={id ?? label}
      type="button"
      role="tab"
      aria-selected={place === index}
      data-testid={testId}
      // Whoever comes with the keys sees where they are; a finger's touch moves nothing under it.
      onFocus={({ currentTarget }) =>
        void (currentTarget.matches(':focus-visible') && scrollToMiddle(bar.current!, currentTarget))
      }
      onClick={() => {
        onTap?.(place, place === index);
        at.go(place);
      }}
    >
      <span className={styles.label} data-label={label}>
        <span>
          {icon && <Icon of={icon} size={15} />}
          <Words>{label}</Words>
        </span>
      </span>
    </button>
  ));
  const cut = between && between.after + 1;
  return (
    <div ref={bar} role={between ? undefined : 'tablist'} className={`${styles.bar} ${styles[look]}`} data-no-swipe>
      {/* What stands between two tabs is none, and a list of tabs holds nothing else. */}
      {between ? (
        <>
          <div role="tablist">{buttons.slice(0, cut)}</div>
          {between.view}
          {buttons.length > cut! && <div role="tablist">{buttons.slice(cut)}</div>}
        </>
      ) : (
        buttons
      )}
      {hasMover && <i className={styles.mover} style={{ '--tabs': tabs.length } as CSSProperties} />}
    </div>
  );
}

/** The line's middle runs from tab to tab; half way it is longest. */
function placeLine(bar: HTMLElement, buttons: HTMLElement[], position: number): void {
  const from = buttons[Math.floor(position)];
  const to = buttons[Math.ceil(position)];
  if (!from || !to) return;
  const part = position - Math.floor(position);
  const middle = (button: HTMLElement) => button.offsetLeft + button.offsetWidth / 2;
  const way = middle(to) - middle(from);
  bar.style.setProperty('--at', `${middle(from) + way * part}px`);
  bar.style.setProperty('--stretch', `${Math.abs(way) * 0.45 * Math.sin(part * Math.PI)}px`);
}
