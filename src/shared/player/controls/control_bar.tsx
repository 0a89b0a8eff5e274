/*
 * Lays a tap ground, a large play button, a row of controls and the fault view over one long-form
 * player. Whether the row is shown lives in useShownControls: the ground flips it, and the play
 * and sound handlers report each use through touch. On an error the ground is taken away.
 */
import { Volume2, VolumeX } from 'lucide-react';
import { useState } from 'react';
import { useStore } from '@/core/state/use_store';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import type { LongFormVideoController } from '../long_form/long_form_video_controller';
import { BigPlay } from './big_play';
import styles from './control_bar.module.css';
import { FaultView } from './fault_view';
import { PlayerRow } from './player_row';
import { useShownControls } from './use_shown_controls';

interface ControlBarProps {
  player: LongFormVideoController;
  hasFullScreen: boolean;
  /** For a film that belongs to more than its player. */
  onPlay?: () => Promise<void>;
}

/** The plain controls of films that stand among other things: a tap shows them, and they go by themselves. */
export function ControlBar({ player, hasFullScreen, onPlay = () => player.play() }: ControlBarProps) {
  const { isShown, setShown, touch, focus } = useShownControls(player.core);
  const isBroken = useStore(player.core, ({ state }) => state === 'error');
  // The element's muted flag only seeds this state on the first render. Later toggleSound writes
  // both together, because changing the element alone would not redraw the label and icon.
  const [isMuted, setMuted] = useState(player.core.element.muted);
  const togglePlay = () => {
    // Pausing goes straight to the player, while starting goes through onPlay, which an owner may
    // replace. A rejected start is swallowed here so that it does not surface as an unhandled
    // rejection.
    void (player.isPlaying ? player.pause() : onPlay().catch(() => {}));
    touch();
  };
  const toggleSound = () => {
    player.core.element.muted = !isMuted;
    setMuted(!isMuted);
    touch();
  };
  return (
    <div className={styles.controls}>
      {!isBroken && (
        <button type="button" aria-label="显示播放控件" className={styles.ground} onClick={() => setShown(!isShown)} />
      )}
      <BigPlay core={player.core} onPlay={togglePlay} />
      <div className={styles.bar} data-shown={isShown} {...focus}>
        <PlayerRow player={player} onTogglePlay={togglePlay} onTouch={touch} hasFullScreen={hasFullScreen}>
          <IconButton label={isMuted ? '打开声音' : '静音'} onClick={toggleSound}>
            <Icon of={isMuted ? VolumeX : Volume2} size={20} />
          </IconButton>
        </PlayerRow>
      </div>
      <FaultView core={player.core} />
    </div>
  );
}
