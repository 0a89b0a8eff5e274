import { Info } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { Icon } from '@/kit/widgets/icon';
import { Card } from '@/kit/widgets/rows';
import styles from './info_cards.module.css';

/** A few sentences, each behind a point. */
export const Points = ({ of }: { of: readonly ReactNode[] }) => (
  <ul className={styles.points}>
    {of.map((point, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the points never change their order.
      <li key={place}>{point}</li>
    ))}
  </ul>
);

/** What somebody should know before they go on, point by point. */
export const TipsCard = ({ title, tips }: { title: string; tips: readonly ReactNode[] }) => (
  <Card className={styles.tips}>
    <h3>
      <Icon of={Info} size={16} />
      {title}
    </h3>
    <Points of={tips} />
  </Card>
);

interface Figure {
  label: string;
  value: string | number;
}

/** Figures side by side: large sums are set smaller, all alike. */
export const FiguresCard = ({ figures }: { figures: readonly Figure[] }) => (
  <Card
    className={styles.figures}
    style={{ '--letters': figures.map(({ value }) => value).join('').length } as CSSProperties}
  >
    {figures.map(({ label, value }) => (
      <div key={label}>
        <b>{value}</b>
        <span>{label}</span>
      </div>
    ))}
  </Card>
);
