/*
 * Describes how a long-video channel and the floors of its page, each with its own videos, are
 * decoded from service records.
 */
import { listOf, type RecordOf, record, text, whole } from '../parse';
import { tagNames } from './tag';
import { VideoModel } from './video';

/** A long-video channel. */
export const Channel = record({
  id: whole,
  name: text,
  tags: tagNames,
  // Only a literal true counts; 1 or "true" gives false.
  is_system_default: (value) => value === true,
});
export type Channel = RecordOf<typeof Channel>;

/** A floor of a channel's page. */
export const ChannelModule = record(
  {
    id: whole,
    name: text,
    total: whole,
    ref_channel_id: whole,
    videos: listOf(VideoModel.fromJson),
  },
  { checked: { display_rule: whole } },
);
export type ChannelModule = RecordOf<typeof ChannelModule>;
