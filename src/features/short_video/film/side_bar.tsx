import { Check, Heart, type LucideIcon, Plus, Star } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { countWithMark, useMark } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { useCommentCount } from '@/shared/comments/comment_counts';
import { UserAvatar } from '@/shared/pictures/user_avatar';
import { ToastService } from '@/shared/toast/toast_service';
import { ProfilePrivilegeHelper } from '@/shared/utils/profile_privilege_helper';
import { viewerActions } from '@/shared/viewer/viewer_actions';
import { Icon } from '@/shared/widgets/icon';
import { Bubble, Save } from './own_icons';
import styles from './side_bar.module.css';

interface SideBarProps {
  video: VideoModel;
  onComment: () => void;
}

/** What a viewer can do with a short video, within reach of the thumb. */
export function SideBar({ video, onComment }: SideBarProps) {
  const { hash, ext_info: info } = video;
  const isLiked = useMark(`liked video ${hash}`, info.is_like);
  const isFavourite = useMark(`favourited video ${hash}`, info.is_favorites);
  const comments = useCommentCount(video);
  return (
    <div className={styles.side}>
      <Author video={video} />
      <Action
        label="点赞"
        icon={Heart}
        isOn={isLiked}
        look={styles.like}
        onPress={() => viewerActions.like(hash, !isLiked)}
      >
        {FormatUtils.formatNum(countWithMark(info.like_count, info.is_like, isLiked))}
      </Action>
      <Action label="评论" icon={Bubble} onPress={onComment}>
        {FormatUtils.formatNum(comments)}
      </Action>
      <Action
        label="收藏"
        icon={Star}
        isOn={isFavourite}
        look={styles.favourite}
        onPress={() => viewerActions.favourite(hash, !isFavourite)}
      >
        {FormatUtils.formatNum(countWithMark(info.favorites_count, info.is_favorites, isFavourite))}
      </Action>
      <Action label="下载" icon={Save} look={styles.save} onPress={() => ToastService.show('下载功能还在建设中')}>
        下载
      </Action>
    </div>
  );
}

interface ActionProps {
  label: string;
  icon: LucideIcon;
  /** Without it the action has no state. */
  isOn?: boolean;
  look?: string;
  onPress: () => void;
  children: ReactNode;
}

const Action = ({ label, icon, isOn, look = '', onPress, children }: ActionProps) => (
  <button type="button" aria-label={label} aria-pressed={isOn} className={`${styles.action} ${look}`} onClick={onPress}>
    <Icon of={icon} size={33} />
    <span>{children}</span>
  </button>
);

function Author({ video: { ext_info: info } }: { video: VideoModel }) {
  const { user_id: id, user_name: name } = info;
  const isFollowed = useMark(`followed user ${id}`, info.is_follow);
  const viewer = useStore(BlocObj.user, ({ user }) => user?.id);
  /** The sign leaves a moment after the tap that made it useless. */
  const [wasTapped, setTapped] = useState(false);
  return (
    <div className={styles.author}>
      <button
        type="button"
        aria-label={`${name}的主页`}
        className={styles.face}
        onClick={() => void navigator.push('/user', { user_id: id, videoModel_ExtInfo: info })}
      >
        <UserAvatar eager size={48} address={ProfilePrivilegeHelper.avatarUrlForUserId(id)} fallbackKey={id} />
      </button>
      {id !== viewer && (!isFollowed || wasTapped) && (
        <button
          type="button"
          aria-label={isFollowed ? '已关注' : '关注'}
          aria-pressed={isFollowed}
          className={styles.follow}
          data-done={isFollowed || undefined}
          onClick={() => {
            setTapped(true);
            viewerActions.follow(id, !isFollowed);
          }}
          onAnimationEnd={() => setTapped(false)}
        >
          <Icon of={isFollowed ? Check : Plus} size={14} />
        </button>
      )}
    </div>
  );
}
