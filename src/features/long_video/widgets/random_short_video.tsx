import { useCallback, useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { VideoAPI } from '@/core/services/api/api_video';
import { appLog } from '@/core/utils/log_service';
import { shortVideos, type VideoModel } from '@/domain/models/video';
import { whyNot } from '@/kit/paged/answer_page';
import { Strip } from '@/kit/sliding/strip';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { VideoCard } from '@/shared/cards/video_card';
import styles from './random_short_video.module.css';
import { videosOf } from './videos_of';

type Loaded = { videos: readonly VideoModel[] } | { failure: string };

function open(video: VideoModel): void {
  appLog(`播放短视频：${video.title}`);
  void navigator.push('/shortvideo_player', { videoModel: video });
}

/** Short videos side by side, chosen once for each strip. */
export function RandomShortVideo() {
  const [loaded, setLoaded] = useState<Loaded>();
  const load = useCallback(async () => {
    setLoaded(undefined);
    const { code, data, error } = await VideoAPI.getList(shortVideos);
    setLoaded(code === 1 ? { videos: videosOf(data) } : { failure: whyNot('加载失败', error) });
  }, []);
  useEffect(() => void load(), [load]);

  if (!loaded)
    return (
      <Skeleton className={styles.waiting}>
        <SkeletonLoader width={245} height={393} radius={14} />
        <SkeletonLoader width={245} height={393} radius={14} />
      </Skeleton>
    );
  if ('failure' in loaded) return <ErrorView text={loaded.failure} retry={() => void load()} />;
  if (loaded.videos.length === 0) return <EmptyView text="暂无内容" />;
  return (
    <Strip>
      {loaded.videos.map((video) => (
        <VideoCard key={video.id} look="tall" video={video} onPress={() => open(video)} />
      ))}
    </Strip>
  );
}
