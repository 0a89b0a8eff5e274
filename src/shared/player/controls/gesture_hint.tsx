/*
 * Draws the label that stands over the film while a finger works on it. It reads the current
 * change out of the `PlayerGestures` store and picks one of three layouts by its kind, or draws
 * nothing. It writes nothing back: the gestures supply the value, and the player adds only its
 * position and length for the text of a seek.
 */
import { ChevronsRight, Sun, Volume1, Volume2, VolumeX } from 'lucide-react';
import type { CSSProperties } from 'react';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { Icon } from '@/kit/widgets/icon';
import type { LongFormVideoController } from '../long_form/long_form_video_controller';
import styles from './gesture_hint.module.css';
import type { PlayerGestures } from './player_gestures';
import { speedLabel } from './player_speed_selector';

/**
 * Only exactly 0 gets the crossed-out speaker; 0.49 gets the small one and 0.5 already the loud
 * one.
 */
const loudness = (value: number) => (value === 0 ? VolumeX : value < 0.5 ? Volume1 : Volume2);

/** Says what the finger does while it does it. */
export function GestureHint({ gestures, player }: { gestures: PlayerGestures; player: LongFormVideoController }) {
  const change = useStore(gestures, (state) => state.change);
  switch (change.kind) {
    case 'none':
      return null;
    case 'fast':
      return (
        <div className={`${styles.hint} ${styles.top}`} role="status">
          <Icon of={ChevronsRight} size={18} />
          {speedLabel(change.value)} 快进中
        </div>
      );
    case 'seek': {
      // At position 100 a target of 157 reads "+57" and one of 13 reads "-87": the plus is added
      // by hand, the minus comes with the number.
      const away = Math.round(change.value - player.position);
      return (
        <div className={`${styles.hint} ${styles.seek}`} role="status">
          <b>
            {FormatUtils.formatDuration(change.value)}
            <i> / {FormatUtils.formatDuration(player.duration)}</i>
          </b>
          {away >= 0 ? `+${away}` : away} 秒
        </div>
      );
    }
    default:
      return (
        <div className={`${styles.hint} ${styles.top}`} role="status">
          <Icon of={change.kind === 'volume' ? loudness(change.value) : Sun} size={18} />
          <span className={styles.level} style={{ '--level': change.value } as CSSProperties} />
        </div>
      );
  }
}
