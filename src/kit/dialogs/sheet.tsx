import { Check, type LucideIcon, X } from 'lucide-react';
import { type PointerEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useChosen, useEntry } from '@/core/router/page';
import { letGo, pulled } from '@/core/router/transitions';
import { useChosenInSight } from '../choosing/chosen_in_sight';
import { followFinger } from '../fingers/follow_finger';
import { Button, IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { IconBox } from '../widgets/icon_box';
import { Heading } from '../widgets/rows';
import styles from './sheet.module.css';

/** Opens a sheet from below. Its handle closes it: `entry.close(result)`. */
export const showSheet = <Result = unknown>(name: string, view: (entry: Entry<Result>) => ReactNode): Entry<Result> =>
  navigator.open<Result>({ kind: 'sheet', name, view: view as (entry: Entry) => ReactNode });

/** A finger seldom leaves a button quite where it came down: so far the engine still takes it for a tap. */
const [slack, buttonSlack] = [5, 15];
/** Page pixels a millisecond that send it away, or back, however far it has been pulled. */
const flung = 0.5;
const back = { duration: 250, easing: 'cubic-bezier(.22, 1, .36, 1)' };

interface SheetProps {
  title?: ReactNode;
  /** A cross beside the title and a line under it stand in for the grip. */
  cross?: boolean;
  /** What stands in a `footer` stays in sight, everything else scrolls where there is no room for it. */
  children: ReactNode;
}

/** Something there scrolls, or is written in. */
function isTaken(target: Element, sheet: Element): boolean {
  if (target.closest('[data-list], input, textarea, [role="textbox"]')) return true;
  for (let one = target; one !== sheet; one = one.parentElement!)
    if (one.scrollHeight > one.clientHeight && /auto|scroll/.test(getComputedStyle(one).overflowY)) return true;
  return false;
}

/** The sheet's ground with its grip; pulled down far or fast enough, wherever it does not scroll, it closes. */
export function Sheet({ title, cross, children }: SheetProps) {
  const entry = useEntry();
  const ground = useRef<HTMLDivElement>(null);
  const comingBack = useRef<Animation>(undefined);

  useLayoutEffect(() => {
    const sheet = ground.current!;
    // It scrolls without asking this code.
    if (sheet.querySelector('[data-list]')) return;
    // The engine takes what could scroll, though it is short, where nobody listens when the finger comes down.
    const listen = () => {};
    sheet.addEventListener('touchmove', listen, { passive: false });
    return () => sheet.removeEventListener('touchmove', listen);
  }, []);

  const pull = (event: PointerEvent) => {
    // What a tap beside it doesn't close isn't pulled away either.
    if (entry.spec.closesBeside === false) return;
    const sheet = ground.current!;
    const target = event.target as Element;
    const isHead = target.closest('header') !== null;
    if (!isHead && isTaken(target, sheet)) return;
    let from = 0;
    const settle = () => {
      const { translate } = sheet.style;
      letGo(back);
      sheet.style.translate = '';
      comingBack.current = sheet.animate([{ translate }, { translate: '0 0' }], back);
    };
    followFinger(event, {
      slack: target.closest('button') ? buttonSlack : slack,
      begin({ x, y }) {
        if (!isHead && y < Math.abs(x)) return false;
        // It may be caught on its way back.
        from = Number.parseFloat(getComputedStyle(sheet).translate.split(' ')[1] ?? '0') - y;
        comingBack.current?.cancel();
        return true;
      },
      move: ({ y }) => {
        if (!entry.isOpen) return;
        const by = Math.max(0, from + y);
        sheet.style.translate = `0 ${by}px`;
        pulled.value = { by, height: sheet.offsetHeight, speed: 0 };
      },
      end: ({ speedY }) => {
        if (!entry.isOpen) return;
        const isFar = pulled.value.by > sheet.offsetHeight / 3 && speedY > -flung;
        if (speedY <= flung && !isFar) return settle();
        pulled.value = { ...pulled.value, speed: speedY };
        entry.close();
      },
      lost: settle,
    });
  };

  return (
    <div ref={ground} className={styles.sheet} onPointerDown={pull}>
      {cross ? (
        <header className={styles.crossed}>
          <Heading>{title}</Heading>
          <IconButton label="关闭" onClick={() => entry.close()}>
            <Icon of={X} />
          </IconButton>
        </header>
      ) : (
        <header>{title && <h3>{title}</h3>}</header>
      )}
      {children}
    </div>
  );
}

export interface SheetChoice<T> {
  value: T;
  label: string;
  note?: string;
  icon?: LucideIcon;
  /** The icon's colour; quiet without. */
  hue?: string;
}

/** Lets the person choose one of a few; undefined when they chose none. */
export function choose<T>(title: string, choices: SheetChoice<T>[], chosen?: T): Promise<T | undefined> {
  return showSheet<T>('choose', (entry) => <Choices {...{ title, choices, entry }} first={chosen} />).result;
}

interface ChoicesProps<T> {
  title: string;
  choices: SheetChoice<T>[];
  first: T | undefined;
  entry: Entry<T>;
}

function Choices<T>({ title, choices, first, entry }: ChoicesProps<T>) {
  const chosen = useChosen(entry, first);
  const list = useRef<HTMLUListElement>(null);
  useChosenInSight(list);
  return (
    <Sheet title={title}>
      <ul ref={list} className={styles.choices}>
        {choices.map(({ value, label, note, icon, hue }) => (
          <li key={label}>
            <button
              type="button"
              aria-pressed={value === chosen}
              className={value === chosen ? styles.here : ''}
              onClick={() => entry.close(value)}
            >
              {icon && <IconBox of={icon} hue={hue ?? 'var(--text-soft)'} size={38} />}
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
      <footer>
        <Button look="plain" wide onClick={() => entry.close()}>
          取消
        </Button>
      </footer>
    </Sheet>
  );
}
