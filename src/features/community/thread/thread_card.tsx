/*
 * Lays out a whole post: author, title, words, film, pictures, marks and the buttons for liking,
 * commenting and rewarding. The page passes the comment count and both callbacks; the reward count
 * is read here. Tags and views come from loosely shaped data, so two helpers bring them into a
 * plain form first, and the row of marks is left out when both have nothing.
 */
import { Gift, MessageCircle } from 'lucide-react';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Thread } from '@/domain/models/community';
import { anyText, isObject, parseInteger } from '@/domain/parse';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { Icon } from '@/kit/widgets/icon';
import { Tag } from '@/kit/widgets/marks';
import { Card } from '@/kit/widgets/rows';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { useRewardCount } from '@/shared/threads/reward_counts';
import { ThreadAuthor, ThreadLikeButton } from '@/shared/threads/thread_item';
import { ThreadPictures } from '@/shared/threads/thread_pictures';
import styles from './thread_card.module.css';
import { ThreadFilm } from './thread_film';

interface ThreadCardProps {
  thread: Thread;
  /** The number of its comments. */
  said: number;
  /**
   * Called on a press of the comment button; what it leads to is up to the page.
   */
  onComment: () => void;
  onReward: () => void;
}

/** The whole post, from its author to what can be done about it. */
export function ThreadCard({ thread, said, onComment, onReward }: ThreadCardProps) {
  const { title, content } = thread;
  // Read through a hook, in contrast to the comment count, which the page hands in because its own
  // heading shows the same number.
  const rewards = useRewardCount(thread);
  return (
    <Card className={styles.card}>
      <ThreadAuthor thread={thread} look="page" />
      {title.trim() !== '' && <h2 data-testid="thread_detail_title">{title}</h2>}
      {content !== '' && (
        <p className={styles.words}>
          <EmojiText size={20}>{content}</EmojiText>
        </p>
      )}
      <ThreadFilm thread={thread} />
      <ThreadPictures thread={thread} look="page" />
      <Marks thread={thread} />
      <div className={styles.actions}>
        <ThreadLikeButton named thread={thread} />
        <button type="button" onClick={onComment}>
          <Icon of={MessageCircle} size={16} />
          评论 {FormatUtils.formatNum(said)}
        </button>
        <button type="button" className={styles.gift} onClick={onReward}>
          <Icon of={Gift} size={16} />
          打赏 {FormatUtils.formatNum(rewards)}
        </button>
      </div>
    </Card>
  );
}

/** What stands for a post of which nothing is known yet. */
export const ThreadCardSoon = () => (
  <Card className={styles.card}>
    <Skeleton className={styles.soon}>
      <div>
        <SkeletonLoader width={44} height={44} radius={22} />
        <p>
          <SkeletonLoader width={90} height={16} />
          <SkeletonLoader width={120} height={12} />
        </p>
        <SkeletonLoader width={58} height={28} radius={14} />
      </div>
      <SkeletonLoader height={16} />
      <SkeletonLoader width={260} height={16} />
      <SkeletonLoader height={357} radius={14} />
      <SkeletonLoader width={100} height={20} />
    </Skeleton>
    <Skeleton className={styles.actions}>
      {[0, 1, 2].map((at) => (
        <SkeletonLoader key={at} height={36} radius={18} />
      ))}
    </Skeleton>
  </Card>
);

/**
 * The limit applies to the names that remain after cleaning, not to the raw list.
 */
const mostTags = 3;

/**
 * Gives at most three trimmed names, and an empty array when the post carries no list of tags.
 */
export function tagsOf({ post }: Thread): string[] {
  const told = isObject(post.ext_info) ? post.ext_info.tags : undefined;
  // Tags in ext_info go first, but an empty list there does not count, and the post's own tags are
  // taken instead.
  const tags = Array.isArray(told) && told.length > 0 ? told : post.tags;
  if (!Array.isArray(tags)) return [];
  // A tag may be a bare value or an object with a name: " a " and { name: "b" } become "a" and
  // "b".
  const names = tags.map((tag) => anyText(isObject(tag) ? tag.name : tag).trim());
  // Blank names go before the cut, so they take no place: "", "a", "b", "c", "d" gives a, b and c.
  return names.filter((name) => name !== '').slice(0, mostTags);
}

function viewsOf({ post }: Thread): number | null {
  // Falls back to ext_info for null or undefined alone. A count of 0 is a real answer and stays.
  const count = post.view_count ?? (isObject(post.ext_info) ? post.ext_info.view_count : undefined);
  // The count may come as a number or as text, so it is turned into text first and then parsed;
  // null stands for no count.
  return parseInteger(anyText(count));
}

function Marks({ thread }: { thread: Thread }) {
  const tags = tagsOf(thread);
  const views = viewsOf(thread);
  // Compared with null and not tested for truth, so a post with 0 views and no tags still gets its
  // row.
  if (tags.length === 0 && views === null) return null;
  return (
    <div className={styles.marks}>
      {tags.map((tag) => (
        <Tag key={tag}># {tag}</Tag>
      ))}
      {views !== null && <small>阅读 {FormatUtils.formatNum(views)}</small>}
    </div>
  );
}
