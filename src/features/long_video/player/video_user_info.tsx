/*
 * Shows a video's author with their follower and video counts, and a button to follow or unfollow.
 * The author's details come from the video's ext_info; the follow state comes from a mark kept per
 * user. A tap on the person opens their page with the same ext_info.
 */
import { Check, Plus } from 'lucide-react';
import { marks, useMark } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Tag } from '@/kit/widgets/marks';
import { openPerson } from '@/shared/people/open_person';
import { useMayFollow } from '@/shared/people/use_may_follow';
import { UserAvatar } from '@/shared/people/user_avatar';
import { viewerActions } from '@/shared/people/viewer_actions';
import styles from './video_user_info.module.css';

/** Who made the film, and the way to follow them. */
export function VideoUserInfo({ video: { ext_info } }: { video: VideoModel }) {
  const { user_id, user_name, is_follow, user_ext_info: counts } = ext_info;
  // Both the tag and the button go by this value and not by is_follow, which came with the video
  // and may be older than the viewer's last tap. The button asks for the opposite of it, so a
  // followed author is unfollowed.
  const isFollowed = useMark(marks.followedUser(user_id), is_follow);
  // Hides the button alone; the tag of a followed author stays.
  const mayFollow = useMayFollow(user_id);
  return (
    <section className={styles.author}>
      <button type="button" className={styles.person} onClick={() => openPerson({ videoModel_ExtInfo: ext_info })}>
        <UserAvatar size={44} id={user_id} className={styles.face} />
        <span className={styles.words}>
          <span className={styles.name}>
            <b>{user_name}</b>
            {isFollowed && <Tag>已关注</Tag>}
          </span>
          <small>
            {FormatUtils.formatNum(counts.fans)} 粉丝
            <i />
            {counts.long_video_count + counts.short_video_count} 视频
          </small>
        </span>
      </button>
      {mayFollow && (
        <Button
          size="small"
          look={isFollowed ? 'plain' : 'main'}
          aria-pressed={isFollowed}
          className={styles.follow}
          onClick={() => viewerActions.follow(user_id, !isFollowed)}
        >
          <Icon of={isFollowed ? Check : Plus} size={14} />
          {isFollowed ? '已关注' : '关注'}
        </Button>
      )}
    </section>
  );
}
