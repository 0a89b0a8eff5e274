import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { FormatUtils } from '@/core/utils/format_utils';
import { Icon } from '@/kit/widgets/icon';
import { StateChip, type StateLook } from '@/kit/widgets/marks';
import { Card } from '@/kit/widgets/rows';
import { Spinner } from '@/kit/widgets/spinner';
import styles from './work_card.module.css';

export interface WorkState {
  text: string;
  look: StateLook;
  /** Without one it is under way. */
  icon?: LucideIcon;
}

interface WorkCardProps {
  title: string;
  picture?: ReactNode;
  words: ReactNode;
  state: WorkState;
  /** In ms. */
  time: number;
  /** What people did with it, once it is out. */
  figures?: readonly { icon: LucideIcon; count: number; label: string }[];
  /** Without it there is nothing to open yet. */
  onPress?: () => void;
}

/** Something that the viewer has published, and how far it has come. */
export const WorkCard = ({ title, picture, words, state, time, figures, onPress }: WorkCardProps) => (
  <Card className={styles.card}>
    {onPress && <button type="button" className={styles.open} aria-label={title} onClick={onPress} />}
    <div className={styles.top}>
      {picture}
      <div className={styles.words}>
        {words}
        <p className={styles.state}>
          <StateChip look={state.look} icon={state.icon}>
            {!state.icon && <Spinner size={11} />}
            {state.text}
          </StateChip>
          <time>{FormatUtils.formatTime(Math.round(time / 1000))}</time>
        </p>
      </div>
    </div>
    {figures && (
      <ul className={styles.figures}>
        {figures.map(({ icon, count, label }) => (
          <li key={label}>
            <Icon of={icon} size={14} />
            <b>{count}</b>
            {label}
          </li>
        ))}
      </ul>
    )}
  </Card>
);
