import { useRef, useState } from 'react';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { pickBySeed } from '@/core/utils/pick_by_seed';
import type { Ad } from '@/domain/models/ad';
import { Carousel } from '../sliding/carousel';
import { useVisibleFraction } from '../visibility/visibility';
import { AdPicture } from './ad_picture';
import { AdService } from './ad_service';
import styles from './inline_ad.module.css';

interface InlineAdProps {
  slotAds: readonly Ad[];
  /** The same seed picks the same advertisement again; 0 picks anew each time. */
  seed?: number;
  /** One of them; all of them in turn without. */
  singleRandom?: boolean;
}

/** Each advertisement counts as seen once, however often its turn comes; never one that nobody has scrolled to. */
function reportOnce(): (ad: Ad | undefined) => void {
  const reported = new Set<number>();
  return (ad) => {
    if (!ad || reported.has(ad.id)) return;
    reported.add(ad.id);
    void AdStatisticsService.reportView(ad.id, '内联广告');
  };
}

/**
 * Advertisements between other content, in a place whose size and corners the page decides. The pick stays for as
 * long as the view does: other advertisements want a view with another key.
 */
export function InlineAd({ slotAds, seed = 0, singleRandom = false }: InlineAdProps) {
  const [picked] = useState(() => (singleRandom ? pickBySeed(slotAds, seed) : undefined));
  const [report] = useState(reportOnce);
  const first = singleRandom ? picked : slotAds[0];
  const place = useRef<HTMLDivElement>(null);
  useVisibleFraction(place, (fraction) => fraction > 0 && report(first));

  if (!first) return null;
  return (
    <div ref={place} className={styles.place} data-testid="inline_ad">
      {singleRandom ? (
        <AdPicture hasWords ad={first} onTap={() => AdService.tapAd(first, '内联广告-单图')} />
      ) : (
        <Carousel items={slotAds} keyOf={(ad) => ad.id} onChange={(at) => report(slotAds[at])} className={styles.place}>
          {(ad) => <AdPicture hasWords ad={ad} onTap={() => AdService.tapAd(ad, '内联广告-轮播')} />}
        </Carousel>
      )}
    </div>
  );
}
