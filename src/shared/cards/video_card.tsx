import type { ReactNode } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { Mark, PaidMark } from '@/kit/widgets/marks';
import { PlayMark } from '@/kit/widgets/own_icons';
import { CardFrame } from './card_frame';
import { Cover } from './cover';
import { Title } from './title';
import styles from './video_card.module.css';
import { VideoNote } from './video_note';

interface VideoCardProps {
  video: VideoModel;
  /**
   * `large` over the whole width, `small` in pairs, `tall` for short videos in a strip and `cell` for those in a
   * grid, `row` beside its words.
   */
  look?: 'large' | 'small' | 'tall' | 'cell' | 'row';
  /** The card's own mark in the upper right corner; the price unless given. */
  mark?: ReactNode;
  markLeft?: ReactNode;
  /** False where the likes stand elsewhere. */
  likesOnCover?: boolean;
  /** Under the title, in place of the usual line. */
  note?: ReactNode;
  onPress?: () => void;
  testId?: string;
}

/** A video in a list: its cover leads, one title, one quiet line. */
export function VideoCard({
  video,
  look = 'small',
  mark,
  markLeft,
  likesOnCover = true,
  note,
  onPress,
  testId,
}: VideoCardProps) {
  const { title, image, played, duration, price, ext_info: info } = video;
  const { count: likes } = useLikes(marks.likedVideo(video.hash), info);
  if (look === 'tall' || look === 'cell')
    return (
      <CardFrame label={title} onPress={onPress} testId={testId} className={styles[look]}>
        <Cover
          large
          className={styles.cover}
          path={coverPath(image, 2)}
          placeholder="largePoster"
          mark={mark ?? (price > 0 && <Mark look="amber">付费</Mark>)}
          markLeft={markLeft}
        >
          <div className={styles.words}>
            <h3 className={styles.cut}>{title}</h3>
            {note ?? (
              <p>
                <Icon of={PlayMark} size={12} />
                {FormatUtils.formatNum(played)}次播放
                <span>{FormatUtils.formatNum(likes)}赞</span>
              </p>
            )}
          </div>
        </Cover>
      </CardFrame>
    );
  const isLarge = look === 'large';
  return (
    <CardFrame label={title} onPress={onPress} testId={testId} className={styles[look]}>
      <Cover
        large={isLarge}
        className={styles.cover}
        path={coverPath(image, look === 'row' ? 1 : 2)}
        placeholder={isLarge ? 'largePoster' : 'smallPoster'}
        plays={played}
        likes={look === 'row' || !likesOnCover || played < 1 ? 0 : likes}
        seconds={duration}
        playable={isLarge}
        mark={mark ?? (price > 0 && <PaidMark />)}
        markLeft={markLeft}
      />
      <div className={styles.below}>
        <Title className={isLarge ? styles.cut : styles.cut2}>{title}</Title>
        {note ?? <VideoNote video={video} />}
      </div>
    </CardFrame>
  );
}
