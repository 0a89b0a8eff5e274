/*
 * Loads one list of short videos when the strip is mounted and lays them out as cards to slide
 * through. The load result alone decides the view: a skeleton while there is none, an error with a
 * retry, an empty notice, or the strip. A tap on a card opens the short video player with that
 * video.
 */
import { useCallback, useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { VideoAPI } from '@/core/services/api/api_video';
import { appLog } from '@/core/utils/log_service';
import { shortVideos, VideoModel } from '@/domain/models/video';
import { answerPage } from '@/kit/paged/answer_page';
import { Strip } from '@/kit/sliding/strip';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { VideoCard } from '@/shared/cards/video_card';
import styles from './random_short_video.module.css';

function open(video: VideoModel): void {
  appLog(`播放短视频：${video.title}`);
  void navigator.push('/shortvideo_player', { videoModel: video });
}

/** Short videos side by side, chosen once for each strip. */
export function RandomShortVideo() {
  // Undefined means loading; afterwards it holds either a failure text or the items.
  const [loaded, setLoaded] = useState<ReturnType<typeof answerPage<VideoModel>>>();
  const load = useCallback(async () => {
    // Clears the old result first, so a retry shows the skeleton again instead of the error.
    setLoaded(undefined);
    setLoaded(answerPage(await VideoAPI.getList(shortVideos), 'list', VideoModel.fromJson, '加载失败'));
  }, []);
  // load keeps its identity, so drawing again does not fetch again. void keeps its promise from
  // being returned to React as a cleanup.
  useEffect(() => void load(), [load]);

  if (!loaded)
    return (
      <Skeleton className={styles.waiting}>
        <SkeletonLoader width={245} height={393} radius={14} />
        <SkeletonLoader width={245} height={393} radius={14} />
      </Skeleton>
    );
  if ('failure' in loaded) return <ErrorView text={loaded.failure} retry={() => void load()} />;
  if (loaded.items.length === 0) return <EmptyView text="暂无内容" />;
  return (
    <Strip>
      {loaded.items.map((video) => (
        <VideoCard key={video.id} look="tall" video={video} onPress={() => open(video)} />
      ))}
    </Strip>
  );
}
