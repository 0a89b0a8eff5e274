import { useEffect, useRef, useState } from 'react';
import type { Ad } from '@/domain/models/ad';
import { Carousel } from '@/kit/sliding/carousel';
import { useVisibleFraction } from '@/kit/visibility/visibility';
import { AdPicture } from '@/shared/advertising/ad_picture';
import { AdService } from '@/shared/advertising/ad_service';
import type { SeenAds } from '@/shared/advertising/seen_ads';
import styles from './drama_ad.module.css';

interface AiDramaAdCardProps {
  ad: Ad;
  seen: SeenAds;
  /** Where it stands, as the reports name it. */
  place: string;
  /** False for a picture whose turn has not come. */
  isActive?: boolean;
}

/** An advertisement that counts as seen once more than half of it is. */
export function AiDramaAdCard({ ad, seen, place, isActive = true }: AiDramaAdCardProps) {
  const box = useRef<HTMLDivElement>(null);
  const [isSeen, setSeen] = useState(false);
  useVisibleFraction(box, (fraction) => setSeen(fraction > 0.5));
  useEffect(() => {
    if (isSeen && isActive) seen.report(ad, place);
  }, [isSeen, isActive, seen, ad, place]);
  return (
    <div ref={box} className={styles.card} data-testid={`ai_drama_ad_${place}_${ad.id}`}>
      <AdPicture ad={ad} onTap={() => AdService.tapAd(ad, place)} />
    </div>
  );
}

const keyOf = ({ id }: Ad) => id;

/** Large advertisements that take turns while they are seen. */
export function AiDramaAdCarousel({ ads, seen }: { ads: readonly Ad[]; seen: SeenAds }) {
  const [at, setAt] = useState(0);
  return (
    <Carousel
      items={ads}
      keyOf={keyOf}
      dots="long"
      dotsTestId="ai_drama_ad_dots"
      speed={350}
      onChange={setAt}
      className={styles.banner}
    >
      {(ad, place) => <AiDramaAdCard ad={ad} seen={seen} place="ai_drama_banner" isActive={place === at} />}
    </Carousel>
  );
}
