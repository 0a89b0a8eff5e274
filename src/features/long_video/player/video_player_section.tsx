/*
 * Draws the place where a long video plays, choosing between the player, a notice that the film is
 * gone, the wait for a source, and a failure with a retry. VideoPlayerSection reads the film's
 * store, so the view follows its state. The cover is the player's placeholder and otherwise comes
 * before the message.
 */
import { coverPath } from '@/core/foundation/picture_source';
import { useStore } from '@/core/state/use_store';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Button } from '@/kit/widgets/button';
import { Spinner } from '@/kit/widgets/spinner';
import { type Film, filmGone } from '@/shared/player/film';
import type { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import styles from './player_area.module.css';

interface VideoPlayerSectionProps {
  /** The video's cover, which the first picture replaces. */
  image: string;
  film: Film<LongFormVideoController>;
}

export const VideoCover = ({ image }: { image: string }) => (
  <KxCachedImage path={coverPath(image, 2)} className={styles.cover} />
);

export const LookingForFilm = () => (
  <div className={styles.wait} role="status">
    <Spinner size={28} />
    正在加载视频源...
  </div>
);

/** The film, or what is known of it. */
export function VideoPlayerSection({ image, film }: VideoPlayerSectionProps) {
  const { player, failures, isGone } = useStore(film);
  const cover = <VideoCover image={image} />;
  // A player wins over isGone and failures, whatever else the state says.
  if (player) return <LongFormVideoView player={player} placeholder={cover} />;
  // Tested before the failure count, so a film that is gone offers no retry.
  if (isGone)
    return (
      <>
        {cover}
        <div className={styles.wait} role="alert">
          {filmGone}
        </div>
      </>
    );
  // No failure yet means still looking; from the first one on, the button calls film.play() again.
  return (
    <>
      {cover}
      {failures === 0 ? (
        <LookingForFilm />
      ) : (
        <div className={styles.wait} role="alert">
          视频源获取失败
          <Button size="middle" onClick={() => void film.play()}>
            重试
          </Button>
        </div>
      )}
    </>
  );
}
