/*
 * Lays out the lower row of the controls from what the player's core and its full-screen notifier
 * say. Play and pause are left to the caller through a callback, the full screen is asked of the
 * player directly, and seeking happens inside the seek bar, which works on the same core.
 */
import { Maximize, Minimize, Pause, Play } from 'lucide-react';
import type { ReactNode } from 'react';
import { useStore, useValue } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import type { LongFormVideoController } from '../long_form/long_form_video_controller';
import styles from './player_row.module.css';
import { SeekBar } from './progress/seek_bar';

interface PlayerRowProps {
  player: LongFormVideoController;
  onTogglePlay: () => void;
  /**
   * Handed on to the seek bar, which calls it while a finger is on the line; the buttons here do
   * not call it.
   */
  onTouch: () => void;
  hasFullScreen?: boolean;
  /** Stands before the way to the full screen. */
  children?: ReactNode;
}

/** The lower edge of every long-form player: play, time, progress, full screen. */
export function PlayerRow({ player, onTogglePlay, onTouch, hasFullScreen = true, children }: PlayerRowProps) {
  // The value passed in is ignored: the core only says when to look, the player says whether it
  // plays.
  const isPlaying = useStore(player.core, () => player.isPlaying);
  // Whole seconds are enough for the text: 12.25 and 12.75 both select 12.
  const position = useStore(player.core, (value) => Math.floor(value.position));
  // A length below one second becomes 0 as well and is shown as "--:--".
  const duration = useStore(player.core, (value) => Math.floor(value.duration));
  const isFullScreen = useValue(player.isFullScreen);
  return (
    <div className={styles.row}>
      <IconButton label={isPlaying ? '暂停' : '播放'} onClick={onTogglePlay}>
        <Icon of={isPlaying ? Pause : Play} size={24} filled />
      </IconButton>
      <span className={styles.time}>{FormatUtils.formatDuration(position)}</span>
      <SeekBar core={player.core} onTouch={onTouch} />
      <span className={styles.time}>{duration > 0 ? FormatUtils.formatDuration(duration) : '--:--'}</span>
      {children}
      {hasFullScreen && (
        <IconButton
          label={isFullScreen ? '退出全屏' : '全屏'}
          onClick={() => (isFullScreen ? player.exitFullScreen() : player.enterFullScreen())}
        >
          <Icon of={isFullScreen ? Minimize : Maximize} size={20} />
        </IconButton>
      )}
    </div>
  );
}
