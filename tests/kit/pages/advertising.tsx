/*
 * Shows two announcement banners and two ad places, filled from the local service. Nothing is
 * drawn until the ads have loaded; they arrive in ServerConfig and are copied into the component's
 * state from there, which is what brings about the drawing.
 */
import { Gift, Megaphone } from 'lucide-react';
import { useEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import type { Ad } from '@/domain/models/ad';
import { Scaffold } from '@/kit/widgets/scaffold';
import { settings } from '@/platform/settings';
import { AdService } from '@/shared/advertising/ad_service';
import { adsAt } from '@/shared/advertising/ads_at';
import { InlineAd } from '@/shared/advertising/inline_ad';
import { AnnouncementBanner } from '@/shared/notices/announcement_banner';
import styles from './kit.module.css';

/** What the local service advertises and announces. */
export function Advertising() {
  const [ads, setAds] = useState<readonly Ad[]>();
  useEffect(() => {
    // Has to come before loadAdList, so that the request finds the local service's address.
    ServerConfig.baseUrl = settings().discovery.direct;
    void AdService.loadAdList().then(() => setAds(ServerConfig.appConfig.ads));
  }, []);
  // Undefined means still loading. An empty list of ads gets past this line, and the page is drawn
  // with its banners.
  if (!ads) return null;
  // Both places below share this choice; the second differs by singleRandom and its fixed seed of
  // 7.
  const large = adsAt('recommend_page_top_large_image', ads);
  return (
    <Scaffold title="广告和公告">
      <AnnouncementBanner
        announcementType={4}
        height={32}
        backgroundColor="transparent"
        textColor="var(--text)"
        icon={Megaphone}
        iconColor="var(--brand)"
      />
      <AnnouncementBanner
        announcementType={8}
        height={28}
        backgroundColor="var(--good-tint)"
        textColor="var(--good)"
        icon={Gift}
        iconColor="var(--good)"
        defaultText="充值后会员立即生效"
        showWhenEmpty
      />
      <div className={styles.cards}>
        <div className={styles.banner} style={{ overflow: 'hidden' }} data-testid="turns">
          <InlineAd slotAds={large} />
        </div>
        <div className={styles.banner} style={{ overflow: 'hidden' }}>
          <InlineAd slotAds={large} seed={7} singleRandom />
        </div>
      </div>
    </Scaffold>
  );
}
