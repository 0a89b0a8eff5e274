import type { ReactNode } from 'react';
import { VideoSurface } from '@/core/playback/engine/video_surface';
import { useStore } from '@/core/state/use_store';
import type { NativeShortFormVideoController } from './native_short_form_video_controller';
import styles from './platform_video_player_widget.module.css';

/** Narrower films fill a phone's screen; a wider one would lose too much of its picture. */
const widestThatFills = 0.68;

/** How a film or its cover of this shape stands on a phone's screen. */
export const fitOf = (aspectRatio: number): 'cover' | 'contain' =>
  aspectRatio <= widestThatFills ? 'cover' : 'contain';

interface PlatformVideoPlayerWidgetProps {
  player: NativeShortFormVideoController;
  /** Stands there until the first picture does. */
  placeholder?: ReactNode;
  /** Draws the film's place itself, given the surface. */
  buildSurface?: (surface: ReactNode, aspectRatio: number) => ReactNode;
  /** Width by height, in place of the player's own. */
  aspectRatio?: number;
}

/** The picture of one short-form player; it fills the box that it stands in. */
export function PlatformVideoPlayerWidget({
  player,
  placeholder,
  buildSurface,
  aspectRatio,
}: PlatformVideoPlayerWidgetProps) {
  const own = useStore(player.core, () => player.displayAspectRatio);
  const ratio = aspectRatio ?? own;
  const surface = <VideoSurface core={player.core} fit={fitOf(ratio)} placeholder={placeholder} />;
  return <div className={styles.player}>{buildSurface ? buildSurface(surface, ratio) : surface}</div>;
}
