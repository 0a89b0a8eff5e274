import { type CSSProperties, memo, useLayoutEffect, useMemo, useRef, useSyncExternalStore } from 'react';
import { useValue } from '../state/use_store';
import { Glass } from './glass';
import { type Darkness, type Entry, navigator } from './navigator';
import styles from './navigator_view.module.css';
import { EntryScope } from './page';
import { Shade } from './shade';
import { LayerMotion } from './transitions';
import { useFocus } from './use_focus';

/**
 * The page over which another one is just coming. It becomes inert once it is hidden: that costs a new style for
 * everything on it, and what is hidden has none.
 */
const isBeingCovered = (entry: Entry): boolean => {
  const pages = navigator.stack.filter(({ spec }) => spec.kind === 'page');
  return entry === pages.at(-2) && pages.at(-1)!.phase === 'arriving';
};

/** Draws the stack. Covered pages stay as they are and cost nothing; they take neither taps nor the focus. */
export function NavigatorView() {
  const entries = useSyncExternalStore(navigator.subscribe, () => navigator.entries);
  return (
    <div className={styles.stack}>
      {entries.map((entry) => (
        <EntryLayer
          key={entry.id}
          entry={entry}
          leaves={navigator.leaves(entry)}
          hidden={navigator.isHidden(entry)}
          isBeingCovered={isBeingCovered(entry)}
          {...navigator.darknessOver(entry)}
        />
      ))}
      <Glass over={navigator.top} />
    </div>
  );
}

/** A dialog or sheet under another one: the page's shade lies beneath it. */
const coveredLook = ({ dark, showsAfter }: Darkness): CSSProperties | undefined =>
  dark > 0 ? { filter: `brightness(${1 - dark})`, transitionDelay: `${showsAfter}ms` } : undefined;

interface EntryLayerProps extends Darkness {
  entry: Entry;
  leaves: boolean;
  hidden: boolean;
  isBeingCovered: boolean;
}

const EntryLayer = memo(({ entry, leaves, hidden, isBeingCovered, ...darkness }: EntryLayerProps) => {
  const { kind, name, dismissible, seeThrough, closesBeside = kind === 'sheet' } = entry.spec;
  const body = useRef<HTMLDivElement>(null);
  const motion = useRef<LayerMotion>(undefined);
  const isCurrent = useValue(entry.isCurrent);
  const view = useMemo(() => entry.spec.view(entry), [entry]);

  useLayoutEffect(() => {
    motion.current = new LayerMotion(entry, body.current!);
    // The lowest page was there first and has nowhere to come from.
    const first = navigator.entries[0] === entry;
    void (first ? Promise.resolve() : motion.current.enter()).then(() => navigator.arrived(entry));
    if (kind === 'page') return;
    const dialog = body.current!;
    dialog.ariaLabel = (dialog.querySelector('h2, h3') ?? dialog).textContent;
  }, [entry, kind]);
  useFocus(entry, body);

  useLayoutEffect(() => {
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
        {kind === 'page' ? (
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
          style={kind === 'page' ? undefined : coveredLook(darkness)}
          {...(kind === 'page' ? { role: 'region' } : { role: 'dialog', 'aria-modal': true })}
          tabIndex={-1}
        >
          {view}
        </div>
        {kind === 'page' && <Shade {...darkness} />}
      </div>
    </EntryScope>
  );
});
