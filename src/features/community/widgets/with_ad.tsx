import type { ReactNode } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { useWatched } from '@/core/state/watched';
import { CommunityFeedAd, communityFeedAds } from './thread_ad';
import styles from './with_ad.module.css';

interface WithAdProps {
  /** The row's place in its list. */
  index: number;
  /** Chooses the advertisements; another list has another one. */
  seed: number;
  children: ReactNode;
}

/** A row of the community, and below every third of them an advertisement. */
export function WithAd({ index, seed, children }: WithAdProps) {
  useWatched(ServerConfig, ({ appConfig }) => appConfig.ads);
  const ads = index % 3 === 2 ? communityFeedAds() : [];
  if (ads.length === 0) return children;
  return (
    <div className={styles.rows}>
      {children}
      <CommunityFeedAd ads={ads} slot={index + seed} />
    </div>
  );
}
