/*
 * Opens a dialog with a button for each channel and resolves with the place of the one tapped, or
 * with undefined if none was chosen. The view closes its own router entry with that place, and the
 * entry's result is what the caller awaits.
 */
import { useRef } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useChosen } from '@/core/router/page';
import type { AiDramaChannel } from '@/domain/models/ai_drama/channel';
import { useChosenInSight } from '@/kit/choosing/chosen_in_sight';
import styles from './channel_picker.module.css';

/** All channels at once, right under their bar; resolves with the place of the chosen one. */
const show = (channels: readonly AiDramaChannel[], open: number): Promise<number | undefined> =>
  navigator.open<number>({
    kind: 'dialog',
    name: 'ai_drama_channels',
    shade: 0,
    closesBeside: true,
    view: (entry) => <Channels {...{ channels, open }} entry={entry as Entry<number>} />,
  }).result;

interface ChannelsProps {
  channels: readonly AiDramaChannel[];
  open: number;
  entry: Entry<number>;
}

/**
 * Works with places and not ids: both open and the value given to close are indexes into the
 * channels passed in, and mean nothing for another list.
 */
function Channels({ channels, open, entry }: ChannelsProps) {
  const chosen = useChosen(entry, open);
  const panel = useRef<HTMLElement>(null);
  useChosenInSight(panel);
  return (
    <nav ref={panel} className={styles.panel} aria-label="全部频道">
      {channels.map(({ id, name }, place) => (
        <button key={id} type="button" aria-pressed={place === chosen} onClick={() => entry.close(place)}>
          {name}
        </button>
      ))}
    </nav>
  );
}

export const AiDramaChannelPicker = { show };
