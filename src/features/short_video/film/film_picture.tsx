/*
 * Lays a film over its cover and fits both by their proportions. The cover is there from the
 * start; the moving layer joins it when the film has a player, and is marked as shown once that
 * player has a picture. The cover's ratio is handed on to the film for the time in which its own
 * size is unknown.
 */
import { useState } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { VideoSurface } from '@/core/playback/engine/video_surface';
import { useStore } from '@/core/state/use_store';
import { KxCachedImage } from '@/shared/pictures/kx_cached_image';
import type { Film } from '@/shared/player/film';
import type { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';
import { fitOf } from '@/shared/player/short_form/platform_video_player_widget';
import styles from './film_picture.module.css';

interface FilmPictureProps {
  film: Film<NativeShortFormVideoController>;
  image: string;
}

/** The cover, and over it the film from its first picture on: both in the same place and of the same size. */
export function FilmPicture({ film, image }: FilmPictureProps) {
  const player = useStore(film, (state) => state.player);
  // Holds until the cover has loaded. A picture without a size gives 0 / 0, which is NaN, and so
  // falls back to 9 / 16 as well.
  const [ratio, setRatio] = useState(9 / 16);
  return (
    <div className={styles.picture}>
      <KxCachedImage
        path={coverPath(image, 2)}
        fit={fitOf(ratio)}
        fadeIn={0}
        eager
        className={styles.cover}
        errorView={<span />}
        onLoad={(picture) => setRatio(picture.naturalWidth / picture.naturalHeight || 9 / 16)}
      />
      {player && <Moving player={player} coverRatio={ratio} />}
    </div>
  );
}

function Moving({ player, coverRatio }: { player: NativeShortFormVideoController; coverRatio: number }) {
  // A width or height of 0 counts as unknown. A film of 1080 by 1920 gives 0.5625, the same as 9 /
  // 16, so its fit does not change when the size arrives.
  const { hasPicture, ratio } = useStore(player.core, ({ hasPicture, width, height }) => ({
    hasPicture,
    ratio: width && height ? width / height : coverRatio,
  }));
  return (
    <div className={styles.moving} data-shown={hasPicture || undefined}>
      <VideoSurface core={player.core} fit={fitOf(ratio)} />
    </div>
  );
}
