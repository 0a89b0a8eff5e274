import { anyText, listOf, type RecordOf, record, text } from '../parse';
import { Ad, ShortVideoAd, SplashAd, VideoHeaderAd } from './ad';

/** "version_number" ("0.0.0": none published), "version_log" or "ios_update_url" with its value. */
export const VersionEntry = record({ key: text, value: anyText });
export type VersionEntry = RecordOf<typeof VersionEntry>;

/** The server configuration. A malformed advertisement is left out and never keeps the client from starting. */
export const AppConfig = record(
  {
    update_server: text,
    res_server: text, // pictures; relative paths are appended
    m3_server: text, // playlists
    ts_server: text, // segments
    new_server: text, // not empty: the client moves there, in its reduced mode
    qun: text, // the group's link
    splash: listOf(SplashAd.fromJson),
    ads: listOf(Ad.fromJson),
    video_header_ads: listOf(VideoHeaderAd.fromJson),
    short_video_ads: listOf(ShortVideoAd.fromJson),
    version: listOf(VersionEntry.fromJson),
  },
  { unwritten: ['update_server', 'm3_server', 'ts_server', 'new_server', 'qun', 'ads'] },
);
export type AppConfig = RecordOf<typeof AppConfig>;
