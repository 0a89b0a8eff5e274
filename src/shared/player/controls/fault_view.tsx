import { RotateCw } from 'lucide-react';
import type { VideoCore } from '@/core/playback/engine/video_core';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import styles from './fault_view.module.css';
import { FilmOnItsWay } from './film_on_its_way';

/** What stands over a film that cannot go on now: it is on its way, or it says why and offers another try. */
export function FaultView({ core }: { core: VideoCore }) {
  const { state, error } = useStore(core, ({ state, error }) => ({ state, error }));
  if (state === 'error') {
    return (
      <div className={styles.fault} role="alert">
        <p>{error}</p>
        <Button size="middle" onClick={() => void core.retry()}>
          <Icon of={RotateCw} size={16} />
          重试
        </Button>
      </div>
    );
  }
  return state === 'loading' || state === 'buffering' ? <FilmOnItsWay /> : null;
}
