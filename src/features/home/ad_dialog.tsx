/*
 * Reports a view and opens the popup once navigator.untilSmall has resolved, then waits for it to
 * close.
 */
import { X } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import type { Ad } from '@/domain/models/ad';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { AdPicture } from '@/shared/advertising/ad_picture';
import { AdService } from '@/shared/advertising/ad_service';
import styles from './ad_dialog.module.css';

/**
 * Goes with the view and with each tap, so both are reported under the same place.
 */
const place = '弹窗广告';

export const AdDialog = {
  /** Shows an advertisement over everything, which stays when it is tapped. Resolves when it has closed. */
  async show(ad: Ad): Promise<void> {
    await navigator.untilSmall();
    // Not awaited, so a slow report can't hold up the dialog.
    void AdStatisticsService.reportView(ad.id, place);
    const dialog = navigator.open({
      kind: 'dialog',
      name: 'popup_ad',
      view: (entry) => (
        <div className={styles.popup} data-testid="popup_ad">
          <div className={styles.frame}>
            <AdPicture ad={ad} onTap={() => AdService.tapAd(ad, place)} />
          </div>
          <IconButton label="关闭广告" className={styles.close} onClick={() => entry.close()}>
            <span>
              <Icon of={X} size={16} />
            </span>
          </IconButton>
        </div>
      ),
    });
    // The home fires an event once show has resolved; returning earlier would fire it while the
    // advertisement is still open.
    await dialog.result;
  },
};
