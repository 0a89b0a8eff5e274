/*
 * Builds sheets that come from below: one function opens them through the navigator, one component
 * draws the ground that can be pulled away, and `choose` joins both into a question with one
 * answer. A pull runs from `begin` through `move` to `end`, which share the `pull` ref and write
 * straight to the element's style. `Sheet` gets its entry from the router's context, so it has to
 * be rendered inside an opened page or sheet.
 */
import { Check, type LucideIcon } from 'lucide-react';
import { type CSSProperties, type PointerEvent, type ReactNode, useRef } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { Button } from '../widgets/button';
import { Icon } from '../widgets/icon';
import styles from './sheet.module.css';

/** Opens a sheet from below. Its handle closes it: `entry.close(result)`. */
export const showSheet = <Result = unknown>(name: string, view: (entry: Entry<Result>) => ReactNode): Entry<Result> =>
  navigator.open<Result>({ kind: 'sheet', name, view: view as (entry: Entry) => ReactNode });

interface SheetProps {
  title?: ReactNode;
  children: ReactNode;
}

/** The sheet's ground with its grip; pulled down far or fast enough, it closes. */
export function Sheet({ title, children }: SheetProps) {
  const entry = useEntry();
  const ground = useRef<HTMLDivElement>(null);
  // Undefined while nobody pulls. `from` stays where the pull began, `at` and `time` belong to the
  // latest move. As a ref it changes without rendering the sheet's children again.
  const pull = useRef<{ from: number; at: number; time: number; speed: number }>(undefined);

  // Capturing the pointer keeps its moves and its release coming to the header after the finger
  // has slid off it; without that, `end` could be missed and the sheet would hang halfway.
  const begin = (event: PointerEvent) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    pull.current = { from: event.clientY, at: event.clientY, time: event.timeStamp, speed: 0 };
  };
  const move = ({ clientY, timeStamp }: PointerEvent) => {
    const now = pull.current;
    if (!now || !ground.current) return;
    // Pixels per millisecond since the last move: 12 px in 16 ms give 0.75. It has to be worked
    // out before `at` and `time` are overwritten. At least 1 ms is assumed, so two events with the
    // same time don't divide by zero.
    now.speed = (clientY - now.at) / Math.max(timeStamp - now.time, 1);
    now.at = clientY;
    now.time = timeStamp;
    // Pulling upwards counts as 0, so the sheet never leaves the lower edge.
    ground.current.style.translate = `0 ${Math.max(0, clientY - now.from)}px`;
  };
  const end = () => {
    const now = pull.current;
    const sheet = ground.current;
    pull.current = undefined;
    if (!now || !sheet) return;
    // A sheet 600 px high closes when let go more than 200 px down, or at a shorter distance if
    // the last move was faster than 0.5 px/ms downwards. A last move upwards has a negative speed,
    // so then only the distance counts.
    if (now.speed > 0.5 || now.at - now.from > sheet.offsetHeight / 3) return entry.close();
    // Taken before the style is cleared, since the way back starts from it. With the inline value
    // gone, the sheet rests in its place once the animation is over.
    const { translate } = sheet.style;
    sheet.style.translate = '';
    sheet.animate([{ translate }, { translate: '0 0' }], { duration: 250, easing: 'cubic-bezier(.22, 1, .36, 1)' });
  };

  return (
    <div ref={ground} className={styles.sheet}>
      <header onPointerDown={begin} onPointerMove={move} onPointerUp={end} onPointerCancel={end}>
        {title && <h3>{title}</h3>}
      </header>
      {children}
    </div>
  );
}

/**
 * Labels also serve as React keys, so they have to differ within one list.
 */
export interface Choice<T> {
  value: T;
  label: string;
  note?: string;
  icon?: LucideIcon;
  /** The icon's colour; quiet without. */
  hue?: string;
}

/** Lets the person choose one of a few; undefined when they chose none. */
export function choose<T>(title: string, choices: Choice<T>[], chosen?: T): Promise<T | undefined> {
  // A tap closes the entry with its value, and that settles `result`; the cancel button closes it
  // without one. `chosen` is compared by identity, so an object has to be the very same one to be
  // marked.
  return showSheet<T>('choose', (entry) => (
    <Sheet title={title}>
      <ul className={styles.choices}>
        {choices.map(({ value, label, note, icon, hue }) => (
          <li key={label}>
            <button
              type="button"
              aria-pressed={value === chosen}
              className={value === chosen ? styles.here : ''}
              onClick={() => entry.close(value)}
            >
              {icon && (
                <span className={`${styles.box} ${hue ? styles.tinted : ''}`} style={{ '--hue': hue } as CSSProperties}>
                  <Icon of={icon} />
                </span>
              )}
              <span className={styles.label}>
                {label}
                {note && <small>{note}</small>}
              </span>
              {value === chosen && (
                <span className={styles.chosen}>
                  <Icon of={Check} size={14} />
                </span>
              )}
            </button>
          </li>
        ))}
      </ul>
      <div className={styles.footer}>
        <Button look="plain" wide onClick={() => entry.close()}>
          取消
        </Button>
      </div>
    </Sheet>
  )).result;
}
