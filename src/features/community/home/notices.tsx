import { Megaphone } from 'lucide-react';
import { adsAt } from '@/shared/advertising/ads_at';
import { InlineAd } from '@/shared/advertising/inline_ad';
import { AnnouncementBanner } from '@/shared/notices/announcement_banner';
import styles from './notices.module.css';

/** The notices of the community; nothing without any. */
export const CommunityAnnouncementBanner = () => (
  <div className={styles.notice}>
    <AnnouncementBanner
      announcementType={4}
      height={28}
      backgroundColor="transparent"
      textColor="var(--text-soft)"
      icon={Megaphone}
      iconColor="var(--brand)"
    />
  </div>
);

/** The community shows the advertisements of the profile page. */
export function CommunityTopAd() {
  const ads = adsAt('profile_center');
  if (ads.length === 0) return null;
  return (
    <div className={styles.ad}>
      <InlineAd slotAds={ads} />
    </div>
  );
}
