import { Megaphone } from 'lucide-react';
import { AdSlot } from '@/shared/advertising/ad_slot';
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
export const CommunityTopAd = () => <AdSlot position="profile_center" className={styles.ad!} />;
