/*
 * Draws one layer for each of the navigator's entries, with a single Glass above them. What the
 * navigator answers about an entry goes down as separate props, so that memo can skip a layer for
 * which none has changed. Each layer runs its own motion and reports back when its entrance or its
 * leaving has ended.
 */
import { memo, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react';
import { useValue } from '../state/use_store';
import { Glass } from './glass';
import { type Darkness, type Entry, navigator } from './navigator';
import styles from './navigator_view.module.css';
import { EntryScope } from './page';
import { LayerMotion } from './transitions';
import { useFocus } from './use_focus';
import { useShade } from './use_shade';

/** Draws the stack. Covered pages stay as they are and cost nothing; they take neither taps nor the focus. */
export function NavigatorView() {
  // Compared by identity: a change shows only if it comes with a new array, also when just an
  // answer such as `leaves` is different.
  const entries = useSyncExternalStore(navigator.subscribe, () => navigator.entries);
  return (
    <div className={styles.stack}>
      {entries.map((entry) => (
        <EntryLayer
          key={entry.id}
          entry={entry}
          leaves={navigator.leaves(entry)}
          hidden={navigator.isHidden(entry)}
          isBeingCovered={navigator.isBeingCovered(entry)}
          {...navigator.darknessOver(entry)}
        />
      ))}
      <Glass over={navigator.top} />
    </div>
  );
}

interface EntryLayerProps extends Darkness {
  entry: Entry;
  leaves: boolean;
  hidden: boolean;
  /** Becomes inert once it is hidden: that costs a new style for everything on it, and what is hidden has none. */
  isBeingCovered: boolean;
}

const EntryLayer = memo(({ entry, leaves, hidden, isBeingCovered, ...darkness }: EntryLayerProps) => {
  // Unless the spec says otherwise, a tap beside a sheet closes it and one beside a dialog does
  // not; `dismissible: false` overrules both.
  const { kind, name, dismissible, seeThrough, closesBeside = kind === 'sheet' } = entry.spec;
  const body = useRef<HTMLDivElement>(null);
  const motion = useRef<LayerMotion>(undefined);
  const isCurrent = useValue(entry.isCurrent);
  // The same element on every render, so a change of `hidden` or darkness does not render the page
  // again.
  const view = useMemo(() => entry.spec.view(entry), [entry]);

  useLayoutEffect(() => {
    motion.current = new LayerMotion(entry, body.current!);
    // The lowest page was there first and has nowhere to come from.
    const first = navigator.entries[0] === entry;
    // Also called for an entry that turns round while arriving: the cancelled animation ends the
    // wait too.
    void (first ? Promise.resolve() : motion.current.enter()).then(() => navigator.arrived(entry));
    if (kind === 'page') return;
    const dialog = body.current!;
    // Named by whichever heading comes first, or by its whole text without one.
    dialog.ariaLabel = (dialog.querySelector('h2, h3') ?? dialog).textContent;
  }, [entry, kind]);
  useFocus(entry, body);
  const shade = useRef<HTMLDivElement>(null);
  const isPage = kind === 'page';
  useShade(isPage ? shade : body, isPage ? 'opacity' : 'filter', { ...darkness, hidden, stays: isBeingCovered });

  useLayoutEffect(() => {
    // The effect above has run first, so an entry that mounts already leaving has its motion.
    if (leaves) void motion.current?.leave().then(() => navigator.gone(entry));
  }, [entry, leaves]);

  return (
    <EntryScope entry={entry}>
      <div
        className={`${styles.layer} ${hidden ? styles.hidden : ''}`}
        inert={!isCurrent && !isBeingCovered}
        data-entry={name}
        data-current={isCurrent || undefined}
      >
        {isPage ? (
          <span className={styles.ground} />
        ) : (
          <button
            type="button"
            tabIndex={-1}
            aria-hidden
            className={styles.barrier}
            onClick={closesBeside && dismissible !== false ? () => entry.close() : undefined}
          />
        )}
        <div
          ref={body}
          className={`${styles[kind]} ${seeThrough ? styles.seeThrough : ''}`}
          {...(isPage ? { role: 'region' } : { role: 'dialog', 'aria-modal': true })}
          tabIndex={-1}
        >
          {view}
        </div>
        {isPage && <div ref={shade} data-shade className={styles.shade} />}
      </div>
    </EntryScope>
  );
});
