/*
 * Shows one advertisement out of a list as a card between posts, and reports its view and its
 * taps. The slot is both the seed of the pick and the key of the inner component, so another slot
 * mounts a new card with a new pick and a fresh report flag.
 */
import { useRef, useState } from 'react';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { pickBySeed } from '@/core/utils/pick';
import type { Ad } from '@/domain/models/ad';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { useVisibleFraction } from '@/kit/visibility/visibility';
import { AdService } from '@/shared/advertising/ad_service';
import { CardFrame } from '@/shared/cards/card_frame';
import styles from './thread_ad.module.css';

/**
 * Sent with views and taps alike, so both are counted under the same place.
 */
const place = '社区帖子广告';

interface CommunityFeedAdProps {
  /** At least one. */
  ads: readonly Ad[];
  /** The same slot shows the same advertisement again; 0 picks anew each time. */
  slot: number;
}

/** An advertisement among posts, and dressed like one. */
export const CommunityFeedAd = ({ ads, slot }: CommunityFeedAdProps) => <ThreadAd key={slot} ads={ads} slot={slot} />;

function ThreadAd({ ads, slot }: CommunityFeedAdProps) {
  // Picked once at mounting: a later render or a new ads array does not swap the advertisement,
  // not even for slot 0.
  const [ad] = useState(() => pickBySeed(ads, slot)!);
  const card = useRef<HTMLDivElement>(null);
  const isReported = useRef(false);
  useVisibleFraction(card, (fraction) => {
    // Any fraction above 0 counts as a view. The flag is set before the report is sent, so
    // scrolling away and back does not report again.
    if (fraction === 0 || isReported.current) return;
    isReported.current = true;
    void AdStatisticsService.reportView(ad.id, place);
  });
  // Without a position the name only says where the advertisement stands.
  const name = ad.display_position.trim() !== '' && ad.name !== ad.description && ad.name;
  // The description serves as the heading and the name steps in when it is empty. The small second
  // line appears only when name is not false.
  return (
    <div ref={card} data-testid="thread_ad">
      <CardFrame
        label={`广告：${ad.description || ad.name}`}
        className={styles.card}
        onPress={() => AdService.tapAd(ad, place)}
      >
        <header>
          <KxCachedImage path={ad.image_url} width={40} height={40} radius={20} className={styles.face} />
          <p>
            <b>{ad.description || ad.name}</b>
            {name && <small>{name}</small>}
          </p>
          <span>广告</span>
        </header>
        <KxCachedImage path={ad.image_url} height={180} radius={10} className={styles.picture} />
      </CardFrame>
    </div>
  );
}
