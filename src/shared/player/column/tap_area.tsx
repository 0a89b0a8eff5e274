import { Heart } from 'lucide-react';
import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { localPoint, type Point } from '@/core/utils/local_point';
import { Icon } from '@/kit/widgets/icon';
import styles from './tap_area.module.css';

/** Milliseconds in which a second tap makes a double one. */
const secondTapWithin = 260;
const heartLives = 900;

interface TapAreaProps {
  label: string;
  onTap: () => void;
  /** Without it two taps are two taps. */
  onDoubleTap?: () => void;
}

/** Takes the taps on a film: one does something, two like it and leave a heart where the finger was. */
export function TapArea({ label, onTap, onDoubleTap }: TapAreaProps) {
  const [hearts, setHearts] = useState<(Point & { id: number })[]>([]);
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  const last = useRef(0);
  useEffect(() => () => clearTimeout(waiting.current), []);

  const tap = (event: MouseEvent<HTMLElement>) => {
    // The keyboard's click has no place and never comes twice on purpose.
    if (event.detail === 0 || !onDoubleTap) return onTap();
    const isSecond = event.timeStamp - last.current < secondTapWithin;
    last.current = event.timeStamp;
    clearTimeout(waiting.current);
    if (!isSecond) {
      waiting.current = setTimeout(onTap, secondTapWithin);
      return;
    }
    const heart = { ...localPoint(event.currentTarget, event), id: event.timeStamp };
    setHearts((shown) => [...shown, heart]);
    setTimeout(() => setHearts((shown) => shown.filter((one) => one !== heart)), heartLives);
    onDoubleTap();
  };

  return (
    <>
      <button type="button" className={styles.area} aria-label={label} data-testid="film" onClick={tap} />
      {hearts.map(({ id, x, y }) => (
        <span key={id} className={styles.heart} style={{ left: x, top: y, rotate: `${(id % 40) - 20}deg` }}>
          <Icon of={Heart} size={96} filled />
        </span>
      ))}
    </>
  );
}
