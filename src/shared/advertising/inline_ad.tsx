import { useRef, useState } from 'react';
import { pickBySeed } from '@/core/utils/pick';
import type { Ad } from '@/domain/models/ad';
import { Carousel } from '@/kit/sliding/carousel';
import { useVisibleFraction } from '@/kit/visibility/visibility';
import { AdPicture } from './ad_picture';
import { AdService } from './ad_service';
import styles from './inline_ad.module.css';
import { SeenAds } from './seen_ads';

interface InlineAdProps {
  slotAds: readonly Ad[];
  /** The same seed picks the same advertisement again; 0 picks anew each time. */
  seed?: number;
  /** One of them; all of them in turn without. */
  singleRandom?: boolean;
}

const placeName = '内联广告';

/**
 * Advertisements between other content, in a place whose size and corners the page decides. The pick stays for as
 * long as the view does: other advertisements want a view with another key.
 */
export function InlineAd({ slotAds, seed = 0, singleRandom = false }: InlineAdProps) {
  const [picked] = useState(() => (singleRandom ? pickBySeed(slotAds, seed) : undefined));
  const [seen] = useState(() => new SeenAds());
  const first = singleRandom ? picked : slotAds[0];
  const place = useRef<HTMLDivElement>(null);
  useVisibleFraction(place, (fraction) => fraction > 0 && seen.report(first, placeName));

  if (!first) return null;
  return (
    <div ref={place} className={styles.place} data-testid="inline_ad">
      {singleRandom ? (
        <AdPicture ad={first} onTap={() => AdService.tapAd(first, '内联广告-单图')} />
      ) : (
        <Carousel
          items={slotAds}
          keyOf={(ad) => ad.id}
          onChange={(at) => seen.report(slotAds[at], placeName)}
          className={styles.place}
        >
          {(ad) => <AdPicture ad={ad} onTap={() => AdService.tapAd(ad, '内联广告-轮播')} />}
        </Carousel>
      )}
    </div>
  );
}
