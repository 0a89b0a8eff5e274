/*
 * Shows the position of a film and turns dragging into seeking. While nobody holds the bar it
 * follows the player; while it is held, the thumb's place counts instead and the time is written
 * out. A drag runs from beginSeek over any number of seeks to either endSeek or cancelSeek, and
 * onHold tells the surroundings when it starts and stops.
 */
import { useEffect, useState } from 'react';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { SlimProgressBar } from '@/shared/player/controls/slim_progress_bar';
import type { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';
import type { FilmController } from './film_controller';
import styles from './film_progress.module.css';

interface FilmProgressProps {
  film: FilmController;
  /** Everything else makes room while the bar is held. */
  onHold: (isHeld: boolean) => void;
}

/** How far the film is; the thumb takes it to any place, and the picture follows. */
export function FilmProgress({ film, onHold }: FilmProgressProps) {
  const player = useStore(film, (state) => state.player);
  // The path as key gives another film a fresh bar, so that a held place is never carried over to
  // it.
  return player ? <Progress key={player.config.path} film={film} player={player} onHold={onHold} /> : null;
}

function Progress({ film, player, onHold }: FilmProgressProps & { player: NativeShortFormVideoController }) {
  const { position, duration } = useStore(player.core, ({ position, duration }) => ({ position, duration }));
  // The held place as a share of the duration, undefined when nobody holds the bar: 0.25 of a film
  // of 120 shows the time for 30. Compare with undefined, since 0 is a valid place.
  const [held, setHeld] = useState<number>();
  // The end of the free part takes the bar away, also from under a thumb.
  useEffect(() => () => onHold(false), [onHold]);

  const hold = (part: number) => {
    setHeld(part);
    film.seek(part);
  };
  const leave = (end: () => void) => () => {
    // Ends only a drag that was really begun. One that was refused for want of a duration leaves
    // held undefined, so its end reaches neither the film nor onHold.
    if (held === undefined) return;
    setHeld(undefined);
    onHold(false);
    end();
  };
  return (
    <>
      {held !== undefined && (
        <p className={styles.time} role="status">
          <b>{FormatUtils.formatDuration(held * duration)}</b> / {FormatUtils.formatDuration(duration)}
        </p>
      )}
      <SlimProgressBar
        value={held ?? (duration > 0 ? Math.min(1, position / duration) : 0)}
        dragging={held !== undefined}
        onDragStart={(part) => {
          // Without a duration a share stands for no time, so the drag does not begin; the updates
          // that follow are dropped too, as held stays undefined.
          if (duration === 0) return;
          film.beginSeek();
          onHold(true);
          hold(part);
        }}
        onDragUpdate={(part) => held !== undefined && hold(part)}
        onDragEnd={leave(() => film.endSeek())}
        onTapUp={(part) => film.seek(part)}
        onDragCancel={leave(() => film.cancelSeek())}
      />
    </>
  );
}
