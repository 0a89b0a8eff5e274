import type { ReactNode } from 'react';
import { Card, Heading } from '@/kit/widgets/rows';
import styles from './search_card.module.css';

interface SearchCardProps {
  title: string;
  count?: number;
  /** At the heading's right end. */
  action: ReactNode;
  children: ReactNode;
}

/** One part of a search page before anything was searched. */
export const SearchCard = ({ title, count, action, children }: SearchCardProps) => (
  <Card className={styles.card} role="region" aria-label={title}>
    <header>
      <Heading note={count !== undefined && <small className={styles.count}>{count}</small>}>{title}</Heading>
      {action}
    </header>
    {children}
  </Card>
);

/** Classes for what stands inside. */
export const searchCardAction = styles.action!;
export const searchWords = styles.words!;
export const searchWord = styles.word!;
