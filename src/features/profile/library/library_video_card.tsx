/*
 * Draws one video of a personal list as two separate buttons: the author's line, which opens that
 * person, and the framed title and cover, which plays the video. Being short or long settles the
 * layout, the chip's word and the cover's shape, while the liked flag adds the hearts.
 */
import { Heart } from 'lucide-react';
import { coverPath } from '@/core/foundation/picture_source';
import { FormatUtils } from '@/core/utils/format_utils';
import { isShort, type VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { StateChip } from '@/kit/widgets/marks';
import { CardFrame } from '@/shared/cards/card_frame';
import { Cover } from '@/shared/cards/cover';
import { Title } from '@/shared/cards/title';
import { CommunityAvatar } from '@/shared/people/community_avatar';
import { openPerson } from '@/shared/people/open_person';
import { playVideo } from '@/shared/player/open_video';
import styles from './library_video_card.module.css';

/** A kept or watched video: who made it, what it is called, and its cover. */
export function LibraryVideoCard({ video, liked }: { video: VideoModel; liked?: boolean }) {
  // The add_time is divided by 1000 and rounded before it is formatted, so 1700000000500 is passed
  // on as 1700000001.
  const { title, image, duration, played, add_time, ext_info: author } = video;
  // A short video puts a tall cover beside its title, a long one takes the wide form. The chip's
  // look depends on liked as well: it is calm just for a long video that is not liked.
  const short = isShort(video);
  return (
    <>
      <button type="button" className={styles.author} onClick={() => openPerson({ videoModel_ExtInfo: author })}>
        <CommunityAvatar userId={author.user_id} size={36} />
        <span>
          <b>{author.user_name}</b>
          {FormatUtils.formatTime(Math.round(add_time / 1000))}
        </span>
        <StateChip look={short || liked ? 'wait' : 'calm'} icon={liked ? Heart : undefined} filled>
          {short ? '短视频' : '长视频'}
        </StateChip>
      </button>
      <CardFrame label={title} onPress={() => playVideo(video)} className={short ? styles.beside : ''}>
        <Title className={styles.title}>{title}</Title>
        <Cover
          large
          playable
          className={short ? styles.tall : styles.wide}
          path={coverPath(image, 1)}
          placeholder="largePoster"
          plays={played}
          seconds={duration}
          mark={
            liked && (
              <span className={styles.heart}>
                <Icon of={Heart} size={14} filled />
              </span>
            )
          }
        />
      </CardFrame>
    </>
  );
}
