import type { CSSProperties, ReactNode } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import type { VideoModel } from '@/domain/models/video';
import { CardFrame } from '@/shared/cards/card_frame';
import { Cover } from '@/shared/cards/cover';
import { Title } from './title';
import styles from './video_row.module.css';

interface VideoRowProps {
  video: VideoModel;
  /** Of the cover, in design units. An upright one has no room for the duration. */
  width: number;
  height: number;
  /** A small sign to play in the middle of the cover. */
  playable?: boolean;
  mark?: ReactNode;
  markLeft?: ReactNode;
  onPress: () => void;
  className?: string;
  /** The words beside the cover. */
  children: ReactNode;
}

/** A video whose words stand beside its cover. */
export const VideoRow = ({
  video,
  width,
  height,
  playable,
  mark,
  markLeft,
  onPress,
  className = '',
  children,
}: VideoRowProps) => (
  <CardFrame label={video.title} onPress={onPress} className={`${styles.row} ${className}`}>
    <div className={styles.cover} style={{ '--width': width, '--height': height } as CSSProperties}>
      <Cover
        path={coverPath(video.image, 2)}
        plays={video.played}
        seconds={width > height ? video.duration : undefined}
        mark={mark}
        markLeft={markLeft}
        playable={playable}
        className={styles.picture}
      />
    </div>
    <div className={styles.words}>
      <Title>{video.title}</Title>
      {children}
    </div>
  </CardFrame>
);
