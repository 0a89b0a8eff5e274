import type { AdPosition } from '@/domain/models/ad';
import { WhenNear } from '@/kit/visibility/when_near';
import { AdPlace } from './ad_place';
import { useAdsAt } from './ads_at';
import { InlineAd } from './inline_ad';
import styles from './inline_ad.module.css';

interface AdSlotProps {
  position: AdPosition;
  /** Gives the place its size and corners. */
  className: string;
  /** Picks one of them, the same one for the same number; without it they take turns. */
  seed?: number;
  /** One of many far down a page: it is drawn when it comes near the screen. */
  isFar?: boolean;
  isRare?: boolean;
}

/** The advertisements that the service has named for this place. */
export function AdSlot({ position, className, seed, isFar = false, isRare }: AdSlotProps) {
  const ads = useAdsAt(position);
  const ad = () => (
    <InlineAd
      key={[seed, ...ads.map(({ id }) => id)].join()}
      slotAds={ads}
      seed={seed}
      singleRandom={seed !== undefined}
    />
  );
  return (
    <AdPlace ads={ads} className={className} isRare={isRare}>
      {() => (isFar ? <WhenNear className={styles.place}>{ad}</WhenNear> : ad())}
    </AdPlace>
  );
}
