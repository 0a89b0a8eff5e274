import type { VideoModel } from '@/domain/models/video';
import { HotMark, PaidMark } from '@/kit/widgets/marks';
import { VideoCard } from '@/shared/cards/video_card';
import { VideoNote } from '@/shared/cards/video_note';
import { openVideo } from '@/shared/player/open_video';
import { EmbeddedSection } from '../widgets/embedded_section';
import { isHot } from '../widgets/is_hot';
import { allTags, type CardRow } from './card_rows';
import styles from './long_video_item.module.css';

interface LongVideoItemProps {
  row: CardRow;
  /** Its place in the list, which chooses the advertisement. */
  index: number;
  selectedTag: string;
  /** Of the list's channel, in their order. */
  categoryTags: readonly string[];
}

const manyLikes = 50;

/** The tag that was asked for; otherwise the channel's first one that the video has, or the video's own. */
export function labelOf({ ext_info }: VideoModel, selectedTag: string, categoryTags: readonly string[]) {
  if (selectedTag !== allTags) return selectedTag;
  return categoryTags.find((tag) => ext_info.tags.includes(tag)) ?? ext_info.tags[0];
}

/** One card of a list of long videos: a pair, or a large one. */
export function LongVideoItem({ row, index, selectedTag, categoryTags }: LongVideoItemProps) {
  const { first, second, isBig, hasSection } = row;
  const draw = (video: VideoModel) => (
    <VideoCard
      key={video.id}
      video={video}
      look={isBig ? 'large' : 'small'}
      likesOnCover={isBig}
      markLeft={video.price > 0 && <PaidMark />}
      mark={isBig && isHot(video) && <HotMark />}
      note={<VideoNote video={video} label={labelOf(video, selectedTag, categoryTags)} likesAbove={manyLikes} />}
      onPress={() => void openVideo(video)}
    />
  );
  return (
    <>
      <div className={isBig ? undefined : styles.pair}>
        {draw(first)}
        {second && draw(second)}
      </div>
      {hasSection && <EmbeddedSection seed={index} />}
    </>
  );
}
