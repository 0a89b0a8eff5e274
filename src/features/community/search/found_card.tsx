/*
 * Draws one row of the search results: heading, type pill, summary, tags and counts. A press opens
 * the novel reader or the post page, by the kind of the item. Likes, comments and purchases are
 * read through hooks with the thread or its hash, and the item's own values serve as their input.
 */
import { ChevronRight, MessageCircle, ThumbsUp } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { marks, useLikes, useMark } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { CommunitySearchItem } from '@/domain/models/community_search';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { Icon } from '@/kit/widgets/icon';
import { CardFrame } from '@/shared/cards/card_frame';
import { useCommentCount } from '@/shared/comments/comment_counts';
import styles from './found_card.module.css';

/**
 * The two routes name the same hash differently: hash for a novel, thread_hash for a post.
 */
const open = ({ isNovel, thread: { hash } }: CommunitySearchItem): void => {
  if (isNovel) void navigator.push('/novel/detail', { hash });
  else void navigator.push('/thread', { thread_hash: hash });
};

/** What was found, and whether it has to be paid for. */
function TypePill({ item }: { item: CommunitySearchItem }) {
  const { isNovel, isPaid, isUnlocked, contentLocked, displayPriceText, thread } = item;
  // Called before the first return, because React needs the same hooks in the same order at each
  // drawing, for posts too.
  const isOpen = useMark(marks.boughtThread(thread.hash), isUnlocked || !contentLocked);
  if (!isNovel) return <span className={styles.post}>帖子</span>;
  // A paid novel that is still closed shows its price, a paid one that is open shows "已解锁", and a
  // free one falls through to "小说".
  if (isPaid && !isOpen) return <span className={styles.locked}>付费 {displayPriceText}</span>;
  return <span className={styles.novel}>{isPaid ? '已解锁' : '小说'}</span>;
}

/**
 * Gives an element instead of calling the card as a function, so that the hooks belong to the card
 * and not to the list that draws the row.
 */
export const drawFound = (item: CommunitySearchItem) => <FoundCard item={item} />;

function FoundCard({ item }: { item: CommunitySearchItem }) {
  // With the title "Good mor..." and the summary "Good morning all", the dots are cut off and the
  // summary starts with the rest, so the summary becomes the heading and is not repeated below.
  // The title "News" would stand above that summary. An empty title counts as untitled too, since
  // any string starts with "".
  const { thread, title, summary, tags } = item;
  const comment_count = useCommentCount(thread);
  // A post without a title of its own is called by its first words.
  const isTitled = !summary.startsWith(title.replace(/\.{3}$/, ''));
  const likes = useLikes(marks.likedThread(thread.hash), thread.ext_info);
  return (
    <CardFrame label={title} testId="found_post" className={styles.card} onPress={() => open(item)}>
      <div className={styles.head}>
        <h3 className={isTitled ? '' : styles.text}>{isTitled ? title : <EmojiText>{summary}</EmojiText>}</h3>
        <TypePill item={item} />
      </div>
      {isTitled && summary !== '' && (
        <p className={styles.summary}>
          <EmojiText>{summary}</EmojiText>
        </p>
      )}
      {tags.length > 0 && (
        <p className={styles.tags}>
          {tags.slice(0, 4).map((tag) => (
            <span key={tag}>#{tag}</span>
          ))}
        </p>
      )}
      <p className={styles.foot}>
        <Icon of={ThumbsUp} size={13} />
        {FormatUtils.formatNum(likes.count)}
        <Icon of={MessageCircle} size={13} />
        {FormatUtils.formatNum(comment_count)}
        <Icon of={ChevronRight} size={16} className={styles.on} />
      </p>
    </CardFrame>
  );
}
