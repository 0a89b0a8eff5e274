import type { LucideIcon } from 'lucide-react';
import { IconBox } from '@/kit/widgets/icon_box';
import { Card } from '@/kit/widgets/rows';
import styles from './shortcuts_card.module.css';

export interface Shortcut {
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
        <IconBox of={icon} hue={hue} size={44} className={styles.box} />
        {label}
      </button>
    ))}
  </Card>
);
