/*
 * Lists what to watch after the current film, with an advertisement between the first and second
 * rows. The parent supplies the videos and takes both kinds of press, on a row or on a tag, so
 * nothing is kept here. The first rows are drawn at once and the others are left to Later.
 */
import { UserRound } from 'lucide-react';
import { Fragment } from 'react';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { PaidMark } from '@/kit/widgets/marks';
import { Heading, NameLine, Words } from '@/kit/widgets/rows';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView } from '@/kit/widgets/status_view';
import { AdSlot } from '@/shared/advertising/ad_slot';
import { RowSoon } from '@/shared/cards/skeleton';
import { VideoRow } from '@/shared/cards/video_row';
import styles from './recommend_video_list.module.css';
import { VideoTags } from './video_tags';

interface RecommendVideoListProps {
  /**
   * Undefined means still loading and shows a skeleton; an empty list means that there is nothing
   * to recommend.
   */
  videos: readonly VideoModel[] | undefined;
  current: VideoModel;
  onVideo: (video: VideoModel) => void;
  onTag: (tag: string) => void;
}

/** So many rows are seen before somebody scrolls. */
const inSight = 3;

/** What to watch next; an advertisement stands after the first. */
export function RecommendVideoList({ videos, current, onVideo, onTag }: RecommendVideoListProps) {
  if (!videos)
    return (
      <Skeleton className={styles.list}>
        <SkeletonLoader width={90} height={22} />
        {[1, 2, 3].map((place) => (
          <RowSoon key={place} look="next" />
        ))}
      </Skeleton>
    );
  if (videos.length === 0) return <EmptyView text="暂无推荐视频" />;
  // place is the index in the whole list, and the advertisement goes before place 1. A list with a
  // single video therefore has none.
  const row = (video: VideoModel, place: number) => (
    <Fragment key={video.id}>
      {place === 1 && <AdSlot position="long_video_play_page_recommend" className={styles.ad!} seed={current.id} />}
      <VideoRow
        video={video}
        width={140}
        height={90}
        playable
        markLeft={video.price > 0 && <PaidMark />}
        onPress={() => onVideo(video)}
      >
        <NameLine className={styles.by}>
          <Icon of={UserRound} size={13} />
          <Words>{video.ext_info.user_name}</Words>
        </NameLine>
        <VideoTags isCompact maxCount={2} tags={video.ext_info.tags} onTag={onTag} />
      </VideoRow>
    </Fragment>
  );
  // With 10 videos, places 0 to 2 come first and the other seven, counted from 0 again, are
  // shifted to 3 to 9. Without the shift, the second of them would be place 1 and bring another
  // advertisement.
  return (
    <section className={styles.list} data-testid="recommended">
      <Heading note={<span className={styles.count}>{videos.length}</span>}>相关推荐</Heading>
      {videos.slice(0, inSight).map(row)}
      <Later>{videos.slice(inSight).map((video, place) => row(video, place + inSight))}</Later>
    </section>
  );
}
