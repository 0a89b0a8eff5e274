/*
 * Draws a post as a card for lists, along with its author line and its heart, which are exported
 * for use elsewhere. The card shows what the post has, in order: author, title, words, film,
 * pictures and the row of actions. Its surface and its comment button lead through the same
 * `open`, differing only in whether the page goes to the comments. Counts of comments, rewards and
 * likes come from hooks, not straight from the record, so that they can change while the card is
 * shown.
 */
import { Clock, Gift, MapPin, MessageCircle, Share2, Video } from 'lucide-react';
import type { ReactNode } from 'react';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Thread } from '@/domain/models/community';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { ToastService } from '@/kit/toast/toast_service';
import { Icon } from '@/kit/widgets/icon';
import { Mark } from '@/kit/widgets/marks';
import { Words } from '@/kit/widgets/rows';
import { CardFrame, ownTap } from '../cards/card_frame';
import { Cover } from '../cards/cover';
import { useCommentCount } from '../comments/comment_counts';
import { CommunityAvatar } from '../people/community_avatar';
import { FollowButton } from '../people/follow_button';
import { openPerson } from '../people/open_person';
import { viewerActions } from '../people/viewer_actions';
import { GiftDialog } from './gift_dialog';
import { LikeButton } from './like_button';
import { openThread } from './open_thread';
import { rewardCounts, useRewardCount } from './reward_counts';
import styles from './thread_item.module.css';
import { filmCover, hasFilm } from './thread_media';
import { ThreadPictures } from './thread_pictures';

interface ThreadItemProps {
  thread: Thread;
  /** Tighter, for the lists of the community. */
  compact?: boolean;
  /** The page then loads the post anew by its id. */
  openByPostId?: boolean;
}

/**
 * Limits both the preview in the card's label and the words on it. Content of 60 units of `length`
 * is shown whole. From 61 on, blank lines are folded into single breaks first, so that they don't
 * use up the room, and the cut text ends in "..." and a hint that there is more.
 */
const longest = 60;

/** A post in a list. A tap beside its controls opens it. */
export function ThreadItem({ thread, compact = false, openByPostId = false }: ThreadItemProps) {
  const { title, content } = thread;
  // `byPostId` has an effect only for a post whose id is above 0; `openThread` otherwise chooses
  // between the reader for novels and the page that gets the record itself.
  const open = (goToComment: boolean) => openThread(thread, { goToComment, byPostId: openByPostId });
  return (
    <CardFrame
      label={title || FormatUtils.previewOf(content, longest) || `${thread.ext_info.user_name}的帖子`}
      testId="thread_item"
      className={`${styles.card} ${compact ? styles.compact : ''}`}
      onPress={() => open(false)}
    >
      <ThreadAuthor thread={thread} look={compact ? 'compact' : 'card'} />
      {title !== '' && <h3>{title}</h3>}
      {content !== '' && (
        <p className={styles.words}>
          {content.length <= longest ? (
            <EmojiText>{content}</EmojiText>
          ) : (
            <>
              <EmojiText>{`${FormatUtils.subEmojiText(content.replace(/\n\s*\n/g, '\n'), longest)}...`}</EmojiText>
              <b> 查看全文</b>
            </>
          )}
        </p>
      )}
      {hasFilm(thread) && (
        <Cover large playable path={filmCover(thread)} placeholder="largePoster" className={styles.film}>
          <span className={styles.kind}>
            <Mark look="paid" icon={Video}>
              视频
            </Mark>
          </span>
        </Cover>
      )}
      <ThreadPictures thread={thread} look={compact ? 'compact' : 'card'} />
      <Actions thread={thread} compact={compact} onComment={() => open(true)} />
    </CardFrame>
  );
}

/**
 * Abroad the country is named, at home the province: "中国" with "广东" gives "广东", while "日本" gives
 * "日本" whatever the province. With neither known it is empty, and the callers leave the place out.
 */
const placeOf = ({ country, province }: Thread): string => (country && country !== '中国' ? country : (province ?? ''));

interface PartProps {
  thread: Thread;
  compact: boolean;
}

interface ThreadAuthorProps {
  thread: Thread;
  /** `page` says when and where in one quiet line. */
  look: 'card' | 'compact' | 'page';
}

/** Who wrote a post, when and where, with the way to follow them. */
export function ThreadAuthor({ thread, look }: ThreadAuthorProps) {
  const { user_id, add_time, ext_info: info } = thread;
  const place = placeOf(thread);
  const time = FormatUtils.formatTime(Math.round(add_time / 1000));
  return (
    <div className={`${styles.who} ${ownTap}`}>
      <button
        type="button"
        className={styles.person}
        onClick={() => openPerson({ user_id })}
        aria-label={`${info.user_name}的主页`}
      >
        <span className={look === 'card' ? styles.face : ''}>
          <CommunityAvatar userId={user_id} avatar={info.user_avatar} size={look === 'compact' ? 40 : 44} />
        </span>
        <span className={styles.about}>
          <b>{info.user_name}</b>
          {look === 'page' ? (
            <small>{[add_time > 0 && time, place].filter(Boolean).join(' · ')}</small>
          ) : (
            <small>
              <span>
                <Icon of={Clock} size={12} />
                {time}
              </span>
              {place !== '' && (
                <span>
                  <Icon of={MapPin} size={12} />
                  <Words>{place}</Words>
                </span>
              )}
            </small>
          )}
        </span>
      </button>
      <FollowButton userId={info.user_id} followed={info.is_follow} filled={look !== 'compact'} />
    </div>
  );
}

interface ActionProps {
  icon: typeof Gift;
  onPress: () => void;
  /**
   * Needed where the button has an icon and no words, as for sharing in `compact`. Left undefined,
   * neither attribute is set and the button is named by its children.
   */
  label?: string;
  children?: ReactNode;
}

const Action = ({ icon, onPress, label, children }: ActionProps) => (
  <button type="button" aria-label={label} title={label} onClick={onPress}>
    <Icon of={icon} size={19} />
    {children}
  </button>
);

/**
 * Hooks supply the numbers, so a reward given from here shows up without fetching the post anew:
 * `GiftDialog` calls back after the payment, `rewardCounts.add` notifies, and `useRewardCount`
 * reads one more.
 */
function Actions({ thread, compact, onComment }: PartProps & { onComment: () => void }) {
  const comment_count = useCommentCount(thread);
  const reward_count = useRewardCount(thread);
  // The number of rewards appears in `compact` only, and not while it is 0. The space belongs to
  // the string, so that the bare word has none trailing.
  const rewards = compact && reward_count > 0 ? ` ${FormatUtils.formatNum(reward_count)}` : '';
  const share = () => ToastService.show('分享功能开发中');
  return (
    <div className={`${styles.actions} ${ownTap}`}>
      <Action icon={MessageCircle} onPress={onComment}>
        {comment_count < 1 ? '评论' : FormatUtils.formatNum(comment_count)}
      </Action>
      <ThreadLikeButton thread={thread} />
      <Action icon={Gift} onPress={() => GiftDialog.show(thread, () => rewardCounts.add(thread))}>
        打赏{rewards}
      </Action>
      {compact ? (
        <Action icon={Share2} label="分享" onPress={share} />
      ) : (
        <Action icon={Share2} onPress={share}>
          分享
        </Action>
      )}
    </div>
  );
}

interface ThreadLikeButtonProps {
  thread: Thread;
  /** The word stands before the number. */
  named?: boolean;
  /** Of the heart. */
  size?: number;
}

/** The same heart wherever the post is shown. */
export function ThreadLikeButton({ thread, named, size }: ThreadLikeButtonProps) {
  const { hash, ext_info } = thread;
  // `ext_info` is handed over as what the service said of the post; the drawing below uses only
  // the state and count that come back. A tap asks for the opposite of the state last drawn.
  const { isOn, count } = useLikes(marks.likedThread(hash), ext_info);
  // With `named` the number follows the word even at 0; otherwise a count below 1 gives way to the
  // word alone.
  const number = FormatUtils.formatNum(count);
  return (
    <LikeButton isLiked={isOn} size={size} onPress={() => viewerActions.likeThread(hash, !isOn)}>
      {named ? `点赞 ${number}` : count < 1 ? '点赞' : number}
    </LikeButton>
  );
}
