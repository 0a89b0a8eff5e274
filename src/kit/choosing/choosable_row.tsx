import { Check } from 'lucide-react';
import { type ReactNode, useRef } from 'react';
import { useStore } from '@/core/state/use_store';
import { Icon } from '../widgets/icon';
import type { Choice, RowKey } from './choice';
import styles from './choosing.module.css';

interface ChoosableRowProps<Key extends RowKey> {
  choice: Choice<Key>;
  /** The row's key in its list. */
  id: Key;
  /** What a screen reader calls the row. */
  label: string;
  /** The look of the row's card; the mark stands inside it. */
  className?: string;
  children: ReactNode;
}

/** A row that gets a check mark while rows are being chosen; a tap anywhere on it then chooses it. */
export function ChoosableRow<Key extends RowKey>({ choice, id, label, className, children }: ChoosableRowProps<Key>) {
  const { editing, chosen } = useStore(choice, (state) => ({
    editing: state.editing,
    chosen: state.chosen.has(id),
  }));
  const wasEditing = useRef(false);
  if (editing) wasEditing.current = true;
  const way = editing ? styles.aside : wasEditing.current ? styles.back : '';
  return (
    <div className={`${styles.row} ${editing && chosen ? styles.chosen : ''} ${className ?? ''}`}>
      {editing && (
        <label className={styles.pick}>
          <input type="checkbox" aria-label={label} checked={chosen} onChange={() => choice.toggle(id)} />
          {chosen && <Icon of={Check} size={12} />}
        </label>
      )}
      <div className={`${styles.content} ${way}`} inert={editing}>
        {children}
      </div>
    </div>
  );
}
