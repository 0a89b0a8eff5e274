/*
 * Puts the viewer's actions on a short video into one column: the maker with a sign to follow,
 * then like, comment, favourite and download. Whether something is on, and how often, is read
 * through shared hooks, and a press goes out through shared actions with the opposite of the
 * present state. Nothing is switched by hand here, so a button changes when its hook gives a new
 * answer. The only state kept here serves the animation of the follow sign.
 */
import { Check, Heart, Plus, Star } from 'lucide-react';
import { useState } from 'react';
import { marks, useLikes, useMark, useMarkCount } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { DownloadState } from '@/platform/contract/downloads';
import { useCommentCount } from '@/shared/comments/comment_counts';
import { useDownload } from '@/shared/downloads/download_store';
import { requestDownload } from '@/shared/downloads/download_task_service';
import { openPerson } from '@/shared/people/open_person';
import { useMayFollow } from '@/shared/people/use_may_follow';
import { UserAvatar } from '@/shared/people/user_avatar';
import { viewerActions } from '@/shared/people/viewer_actions';
import { Bubble, Save } from '@/shared/player/column/column_icons';
import { SideAction } from '@/shared/player/column/side_action';
import { SideColumn } from '@/shared/player/column/side_column';
import styles from './side_bar.module.css';

interface SideBarProps {
  video: VideoModel;
  onComment: () => void;
}

/** What a viewer can do with a short video, within reach of the thumb. */
export function SideBar({ video, onComment }: SideBarProps) {
  const { hash, ext_info: info } = video;
  // Likes and favourites go by the video's hash, the same value that the presses below hand to
  // viewerActions; the two have to match for a button to show its own effect.
  const likes = useLikes(marks.likedVideo(hash), info);
  const favourites = useMarkCount(marks.favouritedVideo(hash), info.is_favorites, info.favorites_count);
  const comments = useCommentCount(video);
  return (
    <SideColumn above={32}>
      <Author video={video} />
      <SideAction
        label="点赞"
        icon={Heart}
        isOn={likes.isOn}
        look="like"
        onPress={() => viewerActions.like(hash, !likes.isOn)}
      >
        {FormatUtils.formatNum(likes.count)}
      </SideAction>
      <SideAction label="评论" icon={Bubble} onPress={onComment}>
        {FormatUtils.formatNum(comments)}
      </SideAction>
      <SideAction
        label="收藏"
        icon={Star}
        isOn={favourites.isOn}
        look="favourite"
        onPress={() => viewerActions.favourite(hash, !favourites.isOn)}
      >
        {FormatUtils.formatNum(favourites.count)}
      </SideAction>
      <DownloadAction video={video} />
    </SideColumn>
  );
}

/** Also tells how far the video is on its way to this phone. */
function DownloadAction({ video }: { video: VideoModel }) {
  // Looked up by hash; without a task the button simply offers the download.
  const task = useDownload(video.hash);
  // The running share is rounded to whole percent: 0.426 gives 43%, and a missing one counts as 0.
  // A state that has no words here falls back to 下载.
  const words: Record<number, string> = {
    [DownloadState.queued]: '等待',
    [DownloadState.running]: `${Math.round((task?.process ?? 0) * 100)}%`,
    [DownloadState.done]: '已下载',
    [DownloadState.paused]: '已停止',
    [DownloadState.failed]: '重试',
  };
  // A press asks for the same thing in each state, whether the video is waiting, stopped, failed
  // or done; what comes of it is decided in requestDownload.
  return (
    <SideAction label="下载" icon={Save} look="save" onPress={() => void requestDownload(video)}>
      {(task && words[task.state_code]) ?? '下载'}
    </SideAction>
  );
}

function Author({ video: { ext_info: info } }: { video: VideoModel }) {
  const { user_id: id, user_name: name } = info;
  // This mark goes by the person's id and not by the video's hash, so it concerns the maker and
  // not this one video.
  const isFollowed = useMark(marks.followedUser(id), info.is_follow);
  // Without this permission the sign stays away, whatever the mark and the last tap say.
  const mayFollow = useMayFollow(id);
  /** The sign leaves a moment after the tap that made it useless. */
  const [wasTapped, setTapped] = useState(false);
  return (
    <div className={styles.author}>
      <button
        type="button"
        aria-label={`${name}的主页`}
        className={styles.face}
        onClick={() => openPerson({ user_id: id, videoModel_ExtInfo: info })}
      >
        <UserAvatar eager size={48} id={id} />
      </button>
      {mayFollow && (!isFollowed || wasTapped) && (
        <button
          type="button"
          aria-label={isFollowed ? '已关注' : '关注'}
          aria-pressed={isFollowed}
          className={styles.follow}
          data-done={isFollowed || undefined}
          onClick={() => {
            // Keeps the sign in place once isFollowed turns true; without it the sign would be
            // gone before the check mark could be seen. The end of the animation sets it back, and
            // only then does the sign leave.
            setTapped(true);
            // As long as the sign is still there after following, another tap sends false and
            // takes the follow back.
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
