import { X } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { pickAny } from '@/core/utils/pick';
import type { Ad } from '@/domain/models/ad';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { phone } from '@/platform/phone';
import { AdPicture } from '../../advertising/ad_picture';
import { adsAt } from '../../advertising/ads_at';
import styles from './short_form_pause_ad.module.css';

const place = '播放器暂停广告';

/** One of those that may stand over a film that pauses; undefined when there is none. */
export const selectShortFormPauseAd = (ads: readonly Ad[]): Ad | undefined => pickAny(adsAt('player_pause', ads));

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
  useEffect(() => {
    // A film also pauses because somebody has left the client.
    const look = () => {
      if (phone.lifecycle.value !== 'resumed') return;
      stop();
      void AdStatisticsService.reportView(ad.id, place);
    };
    const stop = phone.lifecycle.subscribe(look);
    look();
    return stop;
  }, [ad.id]);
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
