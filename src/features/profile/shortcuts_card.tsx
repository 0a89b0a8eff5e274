/*
 * Draws a card with one button for each shortcut it is given, in the given order. It keeps no
 * state, and a tap does no more than call that shortcut's run.
 */
import type { LucideIcon } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Icon } from '@/shared/widgets/icon';
import { Card } from '@/shared/widgets/rows';
import styles from './shortcuts_card.module.css';

export interface Shortcut {
  /**
   * Doubles as the React key, so labels must differ within one card.
   */
  label: string;
  icon: LucideIcon;
  /** Any colour; the ground is a tint of it. */
  hue: string;
  run: () => void;
}

/** Four ways on, side by side. */
export const ShortcutsCard = ({ shortcuts }: { shortcuts: readonly Shortcut[] }) => (
  <Card className={styles.card}>
    {shortcuts.map(({ label, icon, hue, run }) => (
      <button key={label} type="button" onClick={run}>
        <span className={styles.box} style={{ '--hue': hue } as CSSProperties}>
          <Icon of={icon} size={22} />
        </span>
        {label}
      </button>
    ))}
  </Card>
);
