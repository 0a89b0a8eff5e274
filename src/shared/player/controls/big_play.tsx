import { Play, RotateCcw } from 'lucide-react';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useVisibilityNotifier } from '@/core/router/page';
import { useStore, useValue } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import styles from './big_play.module.css';

/** In the middle of a film that stands still. */
export function BigPlay({ core, onPlay }: { core: VideoCore; onPlay: () => void }) {
  const state = useStore(core, (value) => value.state);
  // A film stops because its page is being left or covered: nobody is asked to go on with it then.
  const isVisible = useValue(useVisibilityNotifier());
  if (!isVisible) return null;
  if (state !== 'ready' && state !== 'paused' && state !== 'ended') return null;
  return (
    <button type="button" className={styles.play} aria-label={state === 'ended' ? '重播' : '播放'} onClick={onPlay}>
      <Icon of={state === 'ended' ? RotateCcw : Play} size={28} filled={state !== 'ended'} />
    </button>
  );
}
