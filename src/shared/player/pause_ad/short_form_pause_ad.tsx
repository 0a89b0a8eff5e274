import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { Ad } from '@/domain/models/ad';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { AdPicture } from '../../advertising/ad_picture';
import { AdService } from '../../advertising/ad_service';
import styles from './short_form_pause_ad.module.css';

const place = '播放器暂停广告';

/** The advertisements that may stand over a film that pauses. */
export const pauseAdsOf = (ads: readonly Ad[]): Ad[] =>
  ads.filter((ad) => Ad.matchesDisplayPosition(ad, 'player_pause'));

/** One of them by chance; undefined when there is none. */
export function selectShortFormPauseAd(ads: readonly Ad[]): Ad | undefined {
  const fitting = pauseAdsOf(ads);
  return fitting[Math.floor(Math.random() * fitting.length)];
}

/** Leads to where the advertisement points. */
export function openPauseAd({ url, jump_type, advertisement_type }: Ad): void {
  void AdService.openAd(url, { jumpType: jump_type, advertisementType: advertisement_type });
}

interface ShortFormPauseAdProps {
  ad: Ad;
  onClose: () => void;
  onTap: () => void;
  /** Where a double tap lets the film go on, it does so through the advertisement too. */
  onDoubleTap?: () => void;
}

/** Milliseconds in which a second tap makes a double one. */
const secondTapWithin = 300;

/** An advertisement over a film that pauses. It reports that it was seen and tapped; its owner opens it. */
export function ShortFormPauseAd({ ad, onClose, onTap, onDoubleTap }: ShortFormPauseAdProps) {
  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => void AdStatisticsService.reportView(ad.id, place), [ad.id]);
  useEffect(() => () => clearTimeout(waiting.current), []);
  const open = () => {
    waiting.current = undefined;
    void AdStatisticsService.reportClick(ad.id, place);
    onTap();
  };
  const tap = () => {
    if (!onDoubleTap) open();
    else if (waiting.current) onDoubleTap();
    else waiting.current = setTimeout(open, secondTapWithin);
  };
  return (
    <div className={styles.ad} data-testid="pause_ad">
      <div className={styles.card}>
        <AdPicture ad={ad} onTap={tap} />
      </div>
      <IconButton label="关闭广告" className={styles.close} onClick={onClose}>
        <span>
          <Icon of={X} size={16} />
        </span>
      </IconButton>
    </div>
  );
}
