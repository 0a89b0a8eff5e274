import type { ReactNode } from 'react';
import { AdPlace } from '@/shared/advertising/ad_place';
import { useAdsAt } from '@/shared/advertising/ads_at';
import { CommunityFeedAd } from './thread_ad';
import styles from './with_ad.module.css';

interface WithAdProps {
  /** The row's place in its list. */
  index: number;
  /** Chooses the advertisements; another list has another one. */
  seed: number;
  children: ReactNode;
}

/** A row of the community, and below every third of them an advertisement. */
export const WithAd = ({ index, seed, children }: WithAdProps) =>
  index % 3 === 2 ? (
    <div className={styles.rows}>
      {children}
      <FeedAd slot={index + seed} />
    </div>
  ) : (
    children
  );

function FeedAd({ slot }: { slot: number }) {
  const ads = useAdsAt('community_list_embed');
  return (
    <AdPlace ads={ads} className={styles.ad!}>
      {() => <CommunityFeedAd ads={ads} slot={slot} />}
    </AdPlace>
  );
}
