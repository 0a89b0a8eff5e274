/*
 * Mixes advertisements into a list of videos, giving each entry a kind that tells the two apart.
 */
import type { ShortVideoAd } from '@/domain/models/ad';
import type { VideoModel } from '@/domain/models/video';
import type { ListedVideo } from './feed_sources';

export type FeedItem = { key: string } & ({ kind: 'video'; video: VideoModel } | { kind: 'ad'; ad: ShortVideoAd });

const videosBetweenAds = 7;

/** After every seventh video stands an advertisement, one after the other in turn. */
export function withAds(videos: readonly ListedVideo[], ads: readonly ShortVideoAd[]): FeedItem[] {
  return videos.flatMap(({ key, video }, at): FeedItem[] => {
    const item: FeedItem = { kind: 'video', key, video };
    if (ads.length === 0 || (at + 1) % videosBetweenAds !== 0) return [item];
    // After the 14th video slot is 14 / 7 - 1 = 1; a single advertisement comes again there (1 % 1
    // = 0), under the new key "ad 1".
    const slot = (at + 1) / videosBetweenAds - 1;
    return [item, { kind: 'ad', key: `ad ${slot}`, ad: ads[slot % ads.length]! }];
  });
}
