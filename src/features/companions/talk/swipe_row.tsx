import type { LucideIcon } from 'lucide-react';
import { type KeyboardEvent, type PointerEvent, type ReactNode, useRef } from 'react';
import { followFinger } from '@/kit/fingers/follow_finger';
import { Icon } from '@/kit/widgets/icon';
import styles from './swipe_row.module.css';

interface SwipeRowProps {
  /** Shows behind the row. */
  icon: LucideIcon;
  label: string;
  /** The row was pulled far enough to the left; it springs back in any case. */
  onAway: () => void;
  children: ReactNode;
}

const slack = 8;

/** A row that is pulled to the left for what else can be done with it. */
export function SwipeRow({ icon, label, onAway, children }: SwipeRowProps) {
  const row = useRef<HTMLDivElement>(null);
  const pull = (down: PointerEvent) => {
    const view = row.current!;
    const back = () => {
      const { translate } = view.style;
      view.style.translate = '';
      view.animate([{ translate }, { translate: '0' }], { duration: 250, easing: 'cubic-bezier(.22, 1, .36, 1)' });
    };
    followFinger(down, {
      slack,
      begin: ({ x, y }) => x < 0 && Math.abs(x) > Math.abs(y),
      move: ({ x }) => {
        view.style.translate = `${Math.min(0, x)}px`;
      },
      end({ x, speedX }) {
        back();
        if (x < -view.clientWidth * 0.3 || speedX < -0.6) onAway();
      },
      lost: back,
    });
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the key is that of the row inside.
    <div
      className={styles.place}
      onPointerDown={pull}
      onKeyDown={({ key }: KeyboardEvent) => {
        if (key === 'Delete') onAway();
      }}
    >
      <span className={styles.behind} aria-hidden title={label}>
        <Icon of={icon} size={22} />
      </span>
      <div ref={row} className={styles.row}>
        {children}
      </div>
    </div>
  );
}
