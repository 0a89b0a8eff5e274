import { useEffect, useState } from 'react';
import type { FilmPlayer } from '@/core/playback/engine/film_player';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import styles from './film_progress.module.css';
import { SlimProgressBar } from './slim_progress_bar';

interface FilmProgressProps {
  player: FilmPlayer;
  /** Everything else makes room while the bar is held. */
  onHold?: (isHeld: boolean) => void;
}

/** How far the film is; the thumb takes it to any place, and the picture follows. */
export function FilmProgress({ player, onHold }: FilmProgressProps) {
  const { position, duration } = useStore(player.core, ({ position, duration }) => ({ position, duration }));
  const [held, setHeld] = useState<number>();
  // The end of the free part takes the bar away, also from under a thumb.
  useEffect(
    () => () => {
      player.endSeek();
      onHold?.(false);
    },
    [player, onHold],
  );

  const hold = (part: number) => {
    setHeld(part);
    player.seekAlong(part * duration);
  };
  const leave = (end: () => void) => () => {
    if (held === undefined) return;
    setHeld(undefined);
    onHold?.(false);
    end();
  };
  const shown = held ?? (duration > 0 ? Math.min(1, position / duration) : 0);
  return (
    <>
      {held !== undefined && (
        <p className={styles.time} role="status">
          <b>{FormatUtils.formatDuration(held * duration)}</b> / {FormatUtils.formatDuration(duration)}
        </p>
      )}
      <SlimProgressBar
        value={shown}
        text={FormatUtils.formatDuration(shown * duration)}
        dragging={held !== undefined}
        onDragStart={(part) => {
          if (duration === 0) return;
          player.beginSeek();
          onHold?.(true);
          hold(part);
        }}
        onDragUpdate={(part) => held !== undefined && hold(part)}
        onDragEnd={leave(() => player.endSeek())}
        onTapUp={(part) => void player.seekTo(part * duration)}
        onDragCancel={leave(() => player.cancelSeek())}
      />
    </>
  );
}
