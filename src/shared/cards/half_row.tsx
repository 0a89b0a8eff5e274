import { ThumbsUp, Video } from 'lucide-react';
import type { ReactNode } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Mark } from '../widgets/marks';
import { CardFrame } from './card_frame';
import { Cover } from './cover';
import styles from './half_row.module.css';

interface HalfRowProps {
  video: VideoModel;
  /** How often it was watched and liked, on the cover. */
  counts?: boolean;
  onPress: () => void;
  /** The lines under the title. */
  children: ReactNode;
}

/** A long video in a list of results or works: half a row for the cover, half for its words. */
export const HalfRow = ({ video, counts, onPress, children }: HalfRowProps) => {
  const { title, image, played, duration, price, ext_info: info } = video;
  const hasCounts = counts && played > 0;
  return (
    <CardFrame label={title} onPress={onPress} className={styles.row}>
      <Cover
        path={coverPath(image)}
        plays={hasCounts ? played : 0}
        likes={hasCounts ? info.like_count : 0}
        icons={[Video, ThumbsUp]}
        seconds={counts ? duration : undefined}
        mark={price > 0 && <Mark look="amber">付费</Mark>}
      >
        {!counts && (
          <span className={styles.time}>
            <Mark look="time">{FormatUtils.formatDuration(duration)}</Mark>
          </span>
        )}
      </Cover>
      <div className={styles.words}>
        <h3>{title}</h3>
        {children}
      </div>
    </CardFrame>
  );
};
