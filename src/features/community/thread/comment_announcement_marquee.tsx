import { Info } from 'lucide-react';
import { AnnouncementBanner } from '@/shared/notices/announcement_banner';
import styles from './comment_announcement_marquee.module.css';

/** What the service asks of those who comment; nothing without such notices. */
export const CommentAnnouncementMarquee = () => (
  <div className={styles.notices}>
    <AnnouncementBanner
      announcementType={6}
      height={30}
      backgroundColor="var(--card)"
      textColor="var(--text-soft)"
      icon={Info}
      iconColor="var(--on-brand)"
      label="提示"
      listTitle="评论须知"
    />
  </div>
);
