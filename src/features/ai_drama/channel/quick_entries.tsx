/*
 * Draws a row of buttons that lead to the ranking, the new dramas, the history and the liked ones,
 * all built from one table.
 */
import { Flame, Heart, type LucideIcon } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Icon } from '@/kit/widgets/icon';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { ClockDisc, PlayDisc } from './order_icons';
import styles from './quick_entries.module.css';

/**
 * The name serves as key and as part of the test id, so it must be unique. The open functions are
 * taken off their object and called bare, so they must not rely on this.
 */
const entries: [name: string, label: string, icon: LucideIcon, hue: string, open: () => unknown][] = [
  ['rank', '排行榜', Flame, '#F04142', AiDramaNav.toRank],
  ['newDramas', '新剧', PlayDisc, '#1DB58C', AiDramaNav.toNewDramas],
  ['history', '观看历史', ClockDisc, '#F5A623', AiDramaNav.toHistory],
  ['myLike', '我的点赞', Heart, '#FF7A85', AiDramaNav.toMyLike],
];

/** The ways to the lists that are not a channel. */
export const AiDramaQuickEntries = () => (
  <nav className={styles.entries}>
    {entries.map(([name, label, icon, hue, open]) => (
      <button
        key={name}
        type="button"
        style={{ '--hue': hue } as CSSProperties}
        data-testid={`ai_drama_quick_${name}`}
        onClick={() => void open()}
      >
        <Icon of={icon} size={26} filled />
        {label}
      </button>
    ))}
  </nav>
);
