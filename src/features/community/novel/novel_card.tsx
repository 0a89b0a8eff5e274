/*
 * Draws one novel chapter as a pressable card. The texts, price and views come straight from the
 * novel, whereas likes, comment count and follow state go through hooks that are given the
 * thread's data. The buttons for the author and for following carry ownTap, since they lie inside
 * a card with a press of its own.
 */
import { Check, Flame, type LucideIcon, MessageCircle, ThumbsUp, UserRoundPlus } from 'lucide-react';
import { marks, useLikes, useMark } from '@/core/state/viewer_marks';
import type { NovelItem } from '@/domain/models/novel';
import { Icon } from '@/kit/widgets/icon';
import { Tag } from '@/kit/widgets/marks';
import { CardFrame, ownTap } from '@/shared/cards/card_frame';
import { useCommentCount } from '@/shared/comments/comment_counts';
import { CommunityAvatar } from '@/shared/people/community_avatar';
import { openPerson } from '@/shared/people/open_person';
import { useMayFollow } from '@/shared/people/use_may_follow';
import { viewerActions } from '@/shared/people/viewer_actions';
import styles from './novel_card.module.css';

/** 12345 → "1.2w" */
const compact = (count: number): string => (count < 10_000 ? String(count) : `${(count / 10_000).toFixed(1)}w`);

/**
 * Counts below 10,000 are shown in full: 9999 stays 9999, while 10000 becomes 1.0w.
 */
const Stat = ({ icon, count }: { icon: LucideIcon; count: number }) => (
  <span className={styles.stat}>
    <Icon of={icon} size={13} />
    {compact(count)}
  </span>
);

/** One chapter in a list: what it is about and what it costs. */
export function NovelCard({ novel, onPress }: { novel: NovelItem; onPress: () => void }) {
  const { thread, title, chapterTitle, summary, isPaid, displayPriceText, pinned, tags, viewCount } = novel;
  // The mark is looked up by the thread's hash, and ext_info goes along as the thread's own record
  // of its likes.
  const likes = useLikes(marks.likedThread(thread.hash), thread.ext_info);
  // useCommentCount is called inside this JSX and is still a hook: an early return above, or
  // showing that figure on a condition, would change the order of hooks between renders.
  return (
    <CardFrame label={`${title} ${chapterTitle}`} testId="novel_card" className={styles.card} onPress={onPress}>
      <NovelAuthor novel={novel} />
      <div className={styles.line}>
        <h3>{title}</h3>
        <span className={`${styles.price} ${isPaid ? '' : styles.free}`}>
          {isPaid ? `付费: ${displayPriceText}金币` : '免费'}
        </span>
      </div>
      <p className={styles.chapter}>
        {pinned && <Tag>置顶</Tag>}
        <span>{chapterTitle}</span>
      </p>
      <p className={styles.extract}>{summary}</p>
      <div className={styles.foot}>
        <p>
          {tags.slice(0, 3).map((tag) => (
            <span key={tag}>#{tag}</span>
          ))}
        </p>
        <Stat icon={Flame} count={viewCount} />
        <Stat icon={ThumbsUp} count={likes.count} />
        <Stat icon={MessageCircle} count={useCommentCount(thread)} />
      </div>
    </CardFrame>
  );
}

/**
 * Shows who wrote the chapter, with a follow button where useMayFollow agrees. The details in
 * ext_info come first, and the thread's own fields fill in for an id of 0 or an empty name.
 */
function NovelAuthor({ novel: { thread } }: { novel: NovelItem }) {
  const { user_id, user_name, user_avatar, is_follow } = thread.ext_info;
  // When neither source gives an id above 0, the face is drawn without a button, as there is no
  // profile to open.
  const author = user_id || thread.user_id;
  const mayFollow = useMayFollow(author);
  const face = <CommunityAvatar userId={author} avatar={user_avatar} size={26} />;
  return (
    <div className={styles.who}>
      {author > 0 ? (
        <button
          type="button"
          aria-label={`${user_name}的主页`}
          className={ownTap}
          onClick={() => openPerson({ user_id: author })}
        >
          {face}
        </button>
      ) : (
        face
      )}
      <span className={styles.name}>{user_name || thread.user_name}</span>
      {mayFollow && <Follow author={author} recorded={is_follow} />}
    </div>
  );
}

/**
 * Keeps no state of its own: a press asks viewerActions for the opposite of what is shown, and the
 * look follows the mark. recorded is the follow state that came with the thread.
 */
function Follow({ author, recorded }: { author: number; recorded: boolean }) {
  const isFollowed = useMark(marks.followedUser(author), recorded);
  return (
    <button
      type="button"
      aria-pressed={isFollowed}
      className={`${styles.follow} ${ownTap}`}
      onClick={() => viewerActions.follow(author, !isFollowed)}
    >
      <Icon of={isFollowed ? Check : UserRoundPlus} size={14} />
      {isFollowed ? '已关注' : '关注'}
    </button>
  );
}
