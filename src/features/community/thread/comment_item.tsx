/*
 * Draws one comment, either plain or as a reward with its sum on top. Two questions decide the
 * look: whether the type marks a reward, and whether a real person wrote it. The first adds the
 * gift line, the icon and the filled heart; the second makes the face a button to that person's
 * page.
 */
import { Clock, Gift, Heart } from 'lucide-react';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Comment } from '@/domain/models/community';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { Icon } from '@/kit/widgets/icon';
import { NameLine, Words } from '@/kit/widgets/rows';
import { CommunityAvatar } from '@/shared/people/community_avatar';
import { openPerson } from '@/shared/people/open_person';
import { wordsBelowSum } from '@/shared/threads/reward';
import styles from './comment_item.module.css';

/**
 * The value of a comment's type that marks a reward; any other is drawn as plain words.
 */
const reward = 1;

/** 12 → "12", 6.5 → "6.50" */
const giftText = (yuan: number): string => (Number.isInteger(yuan) ? String(yuan) : yuan.toFixed(2));

/** What somebody said about a post. Only a reward gives it colour. */
export function CommentItem({ comment }: { comment: Comment }) {
  // add_time is divided by 1000 and rounded before it is formatted, so 1500 is passed on as 2.
  const { user_id, display_name: name, content, add_time, type, gift_amount, is_virtual } = comment;
  const isReward = type === reward;
  // Both must hold: a virtual author has no page to open even with an id above 0, and an id of 0
  // or less belongs to nobody.
  const isPerson = !is_virtual && user_id > 0;
  // Made once for both branches below, the button and the plain span. Whoever is not a person gets
  // the avatar of id 0.
  const face = <CommunityAvatar userId={isPerson ? user_id : 0} size={40} />;
  return (
    <article className={`${styles.comment} ${isReward ? styles.reward : ''}`}>
      {isReward && (
        <p className={styles.gift}>
          <img src="/images/emoji/107.png" alt="" />
          打赏了 ¥{giftText(gift_amount)}
        </p>
      )}
      <header>
        {isPerson ? (
          <button
            type="button"
            aria-label={`${name}的主页`}
            className={styles.face}
            onClick={() => openPerson({ user_id })}
          >
            {face}
          </button>
        ) : (
          <span className={styles.face}>{face}</span>
        )}
        <div>
          <NameLine className={styles.name}>
            <Words>{name}</Words>
            {isReward && <Icon of={Gift} size={14} />}
            {is_virtual && <i>系统</i>}
          </NameLine>
          <small>
            <Icon of={Clock} size={12} />
            {FormatUtils.formatTime(Math.round(add_time / 1000))}
          </small>
        </div>
        <Icon of={Heart} size={16} filled={isReward} className={styles.heart} />
      </header>
      <p className={styles.words}>
        <EmojiText size={18}>{isReward ? wordsBelowSum(content) : content}</EmojiText>
      </p>
    </article>
  );
}
