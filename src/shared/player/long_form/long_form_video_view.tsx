import type { ReactNode } from 'react';
import { VideoSurface } from '@/core/playback/engine/video_surface';
import { useValue } from '@/core/state/use_store';
import { ControlBar } from '../controls/control_bar';
import { CustomPlayerControl } from '../controls/custom_player_control';
import type { LongFormVideoController } from './long_form_video_controller';
import styles from './long_form_video_view.module.css';

interface LongFormVideoViewProps {
  player: LongFormVideoController;
  /** Stands there until the first picture does. */
  placeholder?: ReactNode;
  /** The player's own full screen draws the same view once more. */
  isFullScreen?: boolean;
}

/** A film with what its configuration lays over it; it fills the box that it stands in. */
export function LongFormVideoView({ player, placeholder, isFullScreen = false }: LongFormVideoViewProps) {
  const elsewhere = useValue(player.isFullScreen) !== isFullScreen;
  const { fit, controls = 'none', overlay, pauseAds } = player.config;
  return (
    <div className={styles.view} data-testid="long_form_video">
      <VideoSurface core={player.core} fit={isFullScreen ? 'contain' : fit} placeholder={placeholder} />
      {!elsewhere && overlay?.(player)}
      {!elsewhere && controls === 'gestures' && <CustomPlayerControl player={player} pauseAds={pauseAds} />}
      {!elsewhere && controls.startsWith('bar') && <ControlBar player={player} hasFullScreen={controls === 'bar'} />}
    </div>
  );
}
