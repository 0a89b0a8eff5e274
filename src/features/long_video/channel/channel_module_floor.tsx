/*
 * Draws one floor of a channel from its module: a heading, the first video large, the next ones in
 * small cards, and an embedded section below. Pressing a video opens it, while the heading hands
 * the whole module to `onMore`.
 */
import type { ChannelModule } from '@/domain/models/channel';
import type { VideoModel } from '@/domain/models/video';
import { Heading } from '@/kit/widgets/rows';
import { VideoCard } from '@/shared/cards/video_card';
import { openVideo } from '@/shared/player/open_video';
import { EmbeddedSection } from '../widgets/embedded_section';
import styles from './channel_module_floor.module.css';

interface ChannelModuleFloorProps {
  module: ChannelModule;
  /** Chooses the advertisement; the same floor keeps it. */
  adSeed: number;
  onMore: (module: ChannelModule) => void;
}

/**
 * With the large one, at most five videos are drawn; of seven, the last two are left out here.
 */
const small = 4;

const Video = ({ video, look }: { video: VideoModel; look: 'large' | 'small' }) => (
  <VideoCard look={look} video={video} onPress={() => void openVideo(video)} />
);

/** One module of a channel: a large video, up to four small ones, and what stands between two floors. */
export function ChannelModuleFloor({ module, adSeed, onMore }: ChannelModuleFloorProps) {
  const { name, videos } = module;
  const [first, ...others] = videos;
  // Without videos not even the heading is drawn. The `!` below relies on this return.
  if (!first) return null;
  // The fourth video, or the last of a shorter floor. With `adSeed` 10 and videos 1 and 2 the seed
  // is 12, and it stays so until either changes.
  const seedVideo = videos[3] ?? videos.at(-1)!;
  return (
    <section aria-label={name}>
      <div className={styles.heading}>
        <Heading onMore={() => onMore(module)}>{name}</Heading>
      </div>
      <Video look="large" video={first} />
      {others.length > 0 && (
        <div className={styles.pairs}>
          {others.slice(0, small).map((video) => (
            <Video key={video.id} look="small" video={video} />
          ))}
        </div>
      )}
      <EmbeddedSection seed={adSeed + seedVideo.id} />
    </section>
  );
}
