import { ThumbsUp, Video } from 'lucide-react';
import type { ReactNode } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { marks, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Mark } from '@/kit/widgets/marks';
import { openVideo } from '../player/open_video';
import { CardFrame } from './card_frame';
import { Cover } from './cover';
import styles from './half_row.module.css';
import { Title } from './title';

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
  const { count: likes } = useLikes(marks.likedVideo(video.hash), info);
  const hasCounts = counts && played > 0;
  return (
    <CardFrame label={title} onPress={onPress} className={styles.row}>
      <Cover
        path={coverPath(image)}
        plays={hasCounts ? played : 0}
        likes={hasCounts ? likes : 0}
        icons={[Video, ThumbsUp]}
        seconds={duration}
        mark={price > 0 && <Mark look="amber">付费</Mark>}
      />
      <div className={styles.words}>
        <Title>{title}</Title>
        {children}
      </div>
    </CardFrame>
  );
};

/** The same among films of many people: who made it, when, and how often it was watched. */
export const FilmRow = ({ video }: { video: VideoModel }) => (
  <HalfRow video={video} counts onPress={() => void openVideo(video)}>
    <p className={styles.author}>{video.ext_info.user_name}</p>
    <p className={styles.facts}>
      <span>{FormatUtils.formatTime(Math.round(video.add_time / 1000))}</span>
      <span>{FormatUtils.formatNum(video.played)}次播放</span>
    </p>
  </HalfRow>
);
