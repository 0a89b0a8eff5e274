import { useState } from 'react';
import { VideoSurface } from '@/core/playback/engine/video_surface';
import { useStore } from '@/core/state/use_store';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import type { Film } from '../film';
import type { NativeShortFormVideoController } from '../short_form/native_short_form_video_controller';
import styles from './film_picture.module.css';

/** Narrower films fill a phone's screen; a wider one would lose too much of its picture. */
const widestThatFills = 0.68;
const fitOf = (ratio: number) => (ratio <= widestThatFills ? 'cover' : 'contain');

type ShortFilm = Film<NativeShortFormVideoController>;

interface FilmPictureProps {
  /** Undefined while nobody knows it yet. */
  film: ShortFilm | undefined;
  /** The path of its cover. */
  cover: string;
  /** Fills the screen whatever its shape: what matters stands in the middle. */
  fills?: boolean;
}

/** The cover, and over it the film from its first picture on: both in the same place and of the same size. */
export function FilmPicture({ film, cover, fills }: FilmPictureProps) {
  const [ratio, setRatio] = useState(9 / 16);
  return (
    <div className={styles.picture}>
      <KxCachedImage
        path={cover}
        fit={fills ? 'cover' : fitOf(ratio)}
        fadeIn={0}
        eager
        className={styles.cover}
        errorView={<span />}
        onLoad={(picture) => setRatio(picture.naturalWidth / picture.naturalHeight || 9 / 16)}
      />
      {film && <Player film={film} coverRatio={ratio} fills={fills} />}
    </div>
  );
}

function Player({ film, ...look }: { film: ShortFilm; coverRatio: number; fills?: boolean }) {
  const player = useStore(film, (state) => state.player);
  return player ? <Moving player={player} {...look} /> : null;
}

interface MovingProps {
  player: NativeShortFormVideoController;
  coverRatio: number;
  fills?: boolean;
}

function Moving({ player, coverRatio, fills }: MovingProps) {
  const { hasPicture, ratio } = useStore(player.core, ({ hasPicture, width, height }) => ({
    hasPicture,
    ratio: width && height ? width / height : coverRatio,
  }));
  return (
    <div className={styles.moving} data-shown={hasPicture || undefined}>
      <VideoSurface core={player.core} fit={fills ? 'cover' : fitOf(ratio)} />
    </div>
  );
}
