import { navigator } from '@/core/router/navigator';
import type { AiDramaChannel } from '@/domain/models/ai_drama/channel';
import styles from './channel_picker.module.css';

/** All channels at once, right under their bar; resolves with the place of the chosen one. */
const show = (channels: readonly AiDramaChannel[], open: number): Promise<number | undefined> =>
  navigator.open<number>({
    kind: 'dialog',
    name: 'ai_drama_channels',
    shade: 0,
    closesBeside: true,
    view: (entry) => (
      <nav className={styles.panel} aria-label="全部频道">
        {channels.map(({ id, name }, place) => (
          <button key={id} type="button" aria-pressed={place === open} onClick={() => entry.close(place)}>
            {name}
          </button>
        ))}
      </nav>
    ),
  }).result;

export const AiDramaChannelPicker = { show };
