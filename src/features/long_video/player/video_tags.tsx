/*
 * Draws a video's tags as coloured buttons that hand the tapped tag to onTag. The same chips stand
 * bare on a card or under a heading elsewhere.
 */
import { Tag as TagIcon } from 'lucide-react';
import { cutText } from '@/domain/characters';
import { Icon } from '@/kit/widgets/icon';
import { ownTap } from '@/shared/cards/card_frame';
import styles from './video_tags.module.css';

interface VideoTagsProps {
  /**
   * Each tag is its button's React key, so the tags must differ from one another.
   */
  tags: readonly string[];
  /**
   * Gets the whole tag, although the button shows it through cutText.
   */
  onTag: (tag: string) => void;
  /** 0 shows all. */
  maxCount?: number;
  /** On a card: smaller, and without words around them. */
  isCompact?: boolean;
}

/**
 * Given out by position and starting over after the sixth: place 6 gives 6 % 6 = 0, red again.
 */
const colours = ['red', 'blue', 'purple', 'orange', 'teal', 'pink'] as const;

/** A video's tags, each the way to its other videos. */
export function VideoTags({ tags, onTag, maxCount = 0, isCompact = false }: VideoTagsProps) {
  if (tags.length === 0) return null;
  const shown = maxCount > 0 ? tags.slice(0, maxCount) : tags;
  const chips = (
    <p className={`${styles.tags} ${isCompact ? styles.compact : ''}`}>
      {shown.map((tag, place) => (
        <button
          key={tag}
          type="button"
          className={`${styles.tag} ${styles[colours[place % colours.length]!] ?? ''} ${isCompact ? ownTap : ''}`}
          onClick={() => onTag(tag)}
        >
          {isCompact ? '' : '#'}
          {cutText(tag, 8)}
        </button>
      ))}
    </p>
  );
  if (isCompact) return chips;
  return (
    <section className={styles.all}>
      <h2>
        <Icon of={TagIcon} size={15} />
        相关标签
      </h2>
      {chips}
    </section>
  );
}
