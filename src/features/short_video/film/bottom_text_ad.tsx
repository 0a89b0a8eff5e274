import { ChevronRight } from 'lucide-react';
import { Ad } from '@/domain/models/ad';
import { Icon } from '@/kit/widgets/icon';
import { AdPlace } from '@/shared/advertising/ad_place';
import { AdService } from '@/shared/advertising/ad_service';
import { useAdsAt } from '@/shared/advertising/ads_at';
import styles from './about_video.module.css';

/** One line that somebody paid for, under the words about a video; the videos take them in turn. */
export function BottomTextAd({ videoId }: { videoId: number }) {
  const ads = useAdsAt('short_video_bottom_text');
  return (
    <AdPlace ads={ads} className={styles.place!}>
      {() => <Line ad={ads[videoId % ads.length]!} />}
    </AdPlace>
  );
}

const Line = ({ ad }: { ad: Ad }) => (
  <button type="button" className={styles.ad} onClick={() => AdService.follow(ad)}>
    <small>广告</small>
    <span>{Ad.shortVideoBottomTextContent(ad)}</span>
    <Icon of={ChevronRight} size={14} />
  </button>
);
