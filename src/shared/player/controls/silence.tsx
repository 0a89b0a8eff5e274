import { Volume2 } from 'lucide-react';
import { useSyncExternalStore } from 'react';
import { playerVolume } from '@/core/playback/engine/sound';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useStore } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import styles from './silence.module.css';

/**
 * Says why a film is not heard, and leads back to its sound. Some engines let no page sound before it was touched,
 * and any touch does then; or somebody has turned the volume down to nothing.
 */
export function Silence({ core }: { core: VideoCore }) {
  const isSilenced = useStore(core, (value) => value.isSilenced);
  const isOff = useSyncExternalStore(playerVolume.notifier.subscribe, () => playerVolume.value === 0);
  if (!isSilenced && !isOff) return null;
  return (
    <button type="button" className={styles.silence} onClick={() => isOff && playerVolume.turnOn()}>
      <Icon of={Volume2} size={16} />
      点按打开声音
    </button>
  );
}
