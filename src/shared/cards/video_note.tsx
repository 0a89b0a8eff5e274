import { Heart } from 'lucide-react';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import { cutText } from '@/domain/characters';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { Tag } from '@/kit/widgets/marks';
import { NameLine, Words } from '@/kit/widgets/rows';
import { UserAvatar } from '../people/user_avatar';
import styles from './video_note.module.css';

interface VideoNoteProps {
  video: VideoModel;
  /** The video's first tag unless given. */
  label?: string;
  /** Shows the likes above this number. */
  likesAbove?: number;
}

/** The quiet line under a title: what it is about and who made it. */
export function VideoNote({
  video,
  label = video.ext_info.tags[0],
  likesAbove = Number.POSITIVE_INFINITY,
}: VideoNoteProps) {
  const { user_id, user_name } = video.ext_info;
  const { count: likes } = useLikes(marks.likedVideo(video.hash), video.ext_info);
  return (
    <NameLine apart className={styles.note}>
      {label && <Tag>{cutText(label, 6, '..')}</Tag>}
      <UserAvatar id={user_id} size={16} />
      <Words>{user_name}</Words>
      {likes > likesAbove && (
        <span className={styles.likes}>
          <Icon of={Heart} size={12} />
          {FormatUtils.formatNum(likes)}
        </span>
      )}
    </NameLine>
  );
}
