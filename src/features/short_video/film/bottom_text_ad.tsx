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

function Line({ ad }: { ad: Ad }) {
  const { url, jump_type: jumpType, advertisement_type: advertisementType } = ad;
  return (
    <button
      type="button"
      className={styles.ad}
      onClick={() => void AdService.openAd(url, { jumpType, advertisementType })}
    >
      <small>广告</small>
      <span>{Ad.shortVideoBottomTextContent(ad)}</span>
      <Icon of={ChevronRight} size={14} />
    </button>
  );
}
