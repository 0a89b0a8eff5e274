/*
 * Two controls work on one Choice store: a button in the page's bar switches editing on and off,
 * and a bar at the page's foot clears the list or removes the chosen rows. Neither calls the
 * other; a press changes the store, and both draw themselves from its state.
 */
import { BrushCleaning, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { useStore } from '@/core/state/use_store';
import { Button } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { BarAction } from '../widgets/scaffold';
import type { Choice, RowKey } from './choice';
import styles from './choosing.module.css';

/** Stands at the lower edge of a page while rows are being chosen. */
export function ChoiceBar<Key extends RowKey>({ choice }: { choice: Choice<Key> }) {
  const { editing, busy, chosen } = useStore(choice);
  const [stands, setStands] = useState(editing);
  // Set while rendering, so the bar stands as soon as editing begins. When editing ends it stays,
  // inert, until its leaving animation is over; an animation that ends during editing leaves it
  // standing.
  if (editing && !stands) setStands(true);
  if (!stands) return null;
  return (
    <footer
      className={`${styles.place} ${editing ? '' : styles.leaving}`}
      inert={!editing}
      onAnimationEnd={() => editing || setStands(false)}
    >
      <div className={styles.bar}>
        {choice.canClear && (
          <Button look="line" disabled={busy} onClick={choice.clearAll}>
            <Icon of={BrushCleaning} size={18} />
            一键清空
          </Button>
        )}
        <Button busy={busy} disabled={chosen.size === 0} onClick={choice.removeChosen}>
          <Icon of={Trash2} size={18} />
          {busy ? '处理中…' : `${choice.label}${chosen.size > 0 ? `(${chosen.size})` : ''}`}
        </Button>
      </div>
    </footer>
  );
}

const ownRows = { state: { items: [{}] }, subscribe: () => () => {} };

interface EditButtonProps<Key extends RowKey> {
  choice: Choice<Key>;
  /** Said by whoever shows rows that follow a store of their own. */
  hasRows?: boolean;
}

/** Begins and ends the choosing, at the right end of a page's bar. */
export function EditButton<Key extends RowKey>({ choice, hasRows = true }: EditButtonProps<Key>) {
  const { editing, busy } = useStore(choice);
  // Without a list in the options, the one item of ownRows gives a length of 1, so hasRows alone
  // decides.
  const isEmpty = useStore(choice.options.list ?? ownRows, ({ items }) => items.length === 0) || !hasRows;
  return (
    <BarAction
      look={editing ? 'red' : 'plain'}
      disabled={busy || (isEmpty && !editing)}
      onPress={() => choice.edit(!editing)}
    >
      {editing ? '取消' : '编辑'}
    </BarAction>
  );
}
