import { coverPath } from '@/core/foundation/picture_source';
import { KxCachedImage } from '@/shared/pictures/kx_cached_image';
import type { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import { Button } from '@/shared/widgets/button';
import { Spinner } from '@/shared/widgets/spinner';
import styles from './player_area.module.css';

interface VideoPlayerSectionProps {
  /** The video's cover, which the first picture replaces. */
  image: string;
  player: LongFormVideoController | undefined;
  playerErrorMsg: string;
  onRetry: () => void;
}

/** The film, or what is known of it. */
export function VideoPlayerSection({ image, player, playerErrorMsg, onRetry }: VideoPlayerSectionProps) {
  const cover = <KxCachedImage path={coverPath(image, 2)} className={styles.cover} />;
  if (player) return <LongFormVideoView player={player} placeholder={cover} />;
  return (
    <>
      {cover}
      {playerErrorMsg === '' ? (
        <div className={styles.wait} role="status">
          <Spinner size={28} />
          正在加载视频源...
        </div>
      ) : (
        <div className={styles.wait} role="alert">
          {playerErrorMsg}
          <Button size="middle" onClick={onRetry}>
            重试
          </Button>
        </div>
      )}
    </>
  );
}
