import { Check, type LucideIcon, X } from 'lucide-react';
import { type PointerEvent, type ReactNode, useRef, useState } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { letGo, pulled } from '@/core/router/transitions';
import { followFinger } from '../fingers/follow_finger';
import { Button, IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { IconBox } from '../widgets/icon_box';
import { Heading } from '../widgets/rows';
import styles from './sheet.module.css';

/** Opens a sheet from below. Its handle closes it: `entry.close(result)`. */
export const showSheet = <Result = unknown>(name: string, view: (entry: Entry<Result>) => ReactNode): Entry<Result> =>
  navigator.open<Result>({ kind: 'sheet', name, view: view as (entry: Entry) => ReactNode });

/** A title may have buttons, which a finger seldom leaves quite as it came. */
const slack = 5;

interface SheetProps {
  title?: ReactNode;
  /** A cross beside the title and a line under it stand in for the grip. */
  cross?: boolean;
  children: ReactNode;
}

/** The sheet's ground with its grip; pulled down far or fast enough by that or by its title, it closes. */
export function Sheet({ title, cross, children }: SheetProps) {
  const entry = useEntry();
  const ground = useRef<HTMLDivElement>(null);

  const pull = (event: PointerEvent) => {
    if (!(event.target as Element).closest('header')) return;
    const sheet = ground.current!;
    const settle = () => {
      const { translate } = sheet.style;
      letGo();
      sheet.style.translate = '';
      sheet.animate([{ translate }, { translate: '0 0' }], { duration: 250, easing: 'cubic-bezier(.22, 1, .36, 1)' });
    };
    followFinger(event, {
      slack,
      move: ({ y }) => {
        if (!entry.isOpen) return;
        const by = Math.max(0, y);
        sheet.style.translate = `0 ${by}px`;
        pulled.value = { by, height: sheet.offsetHeight, speed: 0 };
      },
      end: ({ y, speedY }) => {
        if (!entry.isOpen) return;
        if (speedY <= 0.5 && y <= sheet.offsetHeight / 3) return settle();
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
  // The mark is on what was chosen while the sheet leaves.
  const [chosen, setChosen] = useState(first);
  const take = (value: T) => {
    setChosen(() => value);
    entry.close(value);
  };
  return (
    <Sheet title={title}>
      <ul className={styles.choices}>
        {choices.map(({ value, label, note, icon, hue }) => (
          <li key={label}>
            <button
              type="button"
              aria-pressed={value === chosen}
              className={value === chosen ? styles.here : ''}
              onClick={() => take(value)}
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
      <div className={styles.footer}>
        <Button look="plain" wide onClick={() => entry.close()}>
          取消
        </Button>
      </div>
    </Sheet>
  );
}
