/*
 * Shows the tags as one line of chips that can be dragged, and above five tags adds a button that
 * unfolds them all in a panel. The selected tag belongs to the parent; only whether the panel is
 * open is kept here. A choice closes the panel first and is then reported through `onTagSelected`.
 */
import { ChevronDown, ChevronUp } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useChosenInSight } from '@/kit/choosing/chosen_in_sight';
import { dragWithMouse } from '@/kit/sliding/drag_scroll';
import { scrollToMiddle } from '@/kit/sliding/scroll_to_middle';
import { panelChange, unfolding } from '@/kit/visibility/use_floating';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Words } from '@/kit/widgets/rows';
import styles from './channel_tag_bar.module.css';

interface ChannelTagBarProps {
  tags: readonly string[];
  selectedTag: string;
  onTagSelected: (tag: string) => void;
}

/** More than these do not stand side by side. */
const fewTags = 5;

/** A channel's tags on one line; where they are many, they unfold over the page. */
export function ChannelTagBar({ tags, selectedTag, onTagSelected }: ChannelTagBarProps) {
  const [isOpen, setOpen] = useState(false);
  const line = useRef<HTMLDivElement>(null);
  // The line is drawn whatever the tags are, so the ref is set when this runs, once after
  // mounting.
  useLayoutEffect(() => dragWithMouse(line.current!), []);
  const all = useRef<HTMLDivElement>(null);
  useChosenInSight(all, isOpen);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another tag is looked for in the line.
  useEffect(() => {
    const row = line.current!;
    // Searched within the line only, because the panel holds a second copy of the pressed chip. If
    // no chip is pressed, nothing scrolls.
    const chosen = row.querySelector<HTMLElement>('[aria-pressed="true"]');
    return chosen ? scrollToMiddle(row, chosen) : undefined;
  }, [selectedTag]);

  const unfold = (isOpen: boolean) => {
    setOpen(isOpen);
    // The event bubbles from the line, so elements around the bar can hear that the panel opens or
    // closes.
    line.current!.dispatchEvent(new Event(isOpen ? unfolding : panelChange, { bubbles: true }));
  };
  // From the line with the panel closed, no closing event is sent. A tap on the selected tag is
  // reported too.
  const choose = (tag: string) => {
    if (isOpen) unfold(false);
    onTagSelected(tag);
  };
  // The same chips go into the line and the panel, and `inert` leaves just one of the two usable.
  // The tags serve as keys, so they must be distinct.
  const chips = tags.map((tag) => (
    <button
      key={tag}
      type="button"
      className={styles.chip}
      aria-pressed={tag === selectedTag}
      onClick={() => choose(tag)}
    >
      <Words>{tag}</Words>
    </button>
  ));
  return (
    <div className={styles.bar} data-testid="tag_bar">
      <div ref={line} className={styles.line} data-no-swipe inert={isOpen}>
        {chips}
      </div>
      {tags.length > fewTags && (
        <>
          <IconButton label="展开标签" className={styles.more} aria-expanded={isOpen} onClick={() => unfold(true)}>
            <Icon of={ChevronDown} size={18} />
          </IconButton>
          <div className={styles.all} data-open={isOpen} inert={!isOpen}>
            <div ref={all} className={styles.wrap}>
              {chips}
            </div>
            <IconButton label="收起标签" className={styles.more} onClick={() => unfold(false)}>
              <Icon of={ChevronUp} size={18} />
            </IconButton>
          </div>
        </>
      )}
    </div>
  );
}
