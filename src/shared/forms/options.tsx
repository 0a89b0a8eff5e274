/*
 * Draws the options as a radio group in one row, which an arrow can unfold once there are enough
 * of them. The choice itself belongs to the owner: a press only reports the option, and the mark
 * follows from `chosen`. The component's own state is `expanded`, and folding the row also scrolls
 * the chosen option to its middle.
 */
import { ChevronDown } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { dragWithMouse } from '../sliding/drag_scroll';
import { Icon } from '../widgets/icon';
import styles from './options.module.css';

interface OptionsProps<T> {
  options: readonly T[];
  /**
   * Compared by identity, so an object has to be the very one in `options`, not an equal copy.
   */
  chosen: T | undefined;
  onChoose: (option: T) => void;
  /**
   * Also gives the React key, so no two options may share a label.
   */
  labelOf?: (option: T) => string;
  /** What the choice is about, for a screen reader. */
  label: string;
  /** From this many on, an arrow shows all of them at once. */
  expandFrom?: number;
  className?: string;
}

/** One of a few words, in a row that scrolls. */
export function Options<T extends string | number | object>({
  options,
  chosen,
  onChoose,
  labelOf = String,
  label,
  expandFrom = 6,
  className = '',
}: OptionsProps<T>) {
  const row = useRef<HTMLDivElement>(null);
  const [expanded, setExpanded] = useState(false);
  // What `dragWithMouse` returns serves as the effect's cleanup.
  useEffect(() => dragWithMouse(row.current!), []);
  useLayoutEffect(() => {
    const here = row.current!.querySelector<HTMLElement>(`[aria-checked="true"]`);
    if (!here || expanded) return;
    // Puts the middle of the option over the middle of the row: at 300, 60 wide, in a row of 200,
    // it scrolls to 300 - (200 - 60) / 2 = 230.
    row.current!.scrollTo({
      left: here.offsetLeft - (row.current!.clientWidth - here.offsetWidth) / 2,
      behavior: 'smooth',
    });
  }, [expanded]);
  return (
    <div className={`${styles.bar} ${className}`} data-no-swipe>
      <div ref={row} role="radiogroup" aria-label={label} className={`${styles.options} ${expanded ? styles.all : ''}`}>
        {options.map((option) => (
          // biome-ignore lint/a11y/useSemanticElements: a radio of the engine's cannot look like this.
          <button
            key={labelOf(option)}
            type="button"
            role="radio"
            aria-checked={option === chosen}
            className={styles.option}
            onClick={() => {
              // Folding the row after a choice makes the effect above run, which brings the choice
              // into view.
              setExpanded(false);
              onChoose(option);
            }}
          >
            {labelOf(option)}
          </button>
        ))}
      </div>
      {options.length >= expandFrom && (
        <button
          type="button"
          className={styles.expand}
          aria-expanded={expanded}
          aria-label={expanded ? '收起' : '展开'}
          onClick={() => setExpanded(!expanded)}
        >
          <Icon of={ChevronDown} size={18} />
        </button>
      )}
    </div>
  );
}
