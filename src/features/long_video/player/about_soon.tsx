import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import page from './long_video_play_page.module.css';
import panel from './video_info_panel.module.css';
import author from './video_user_info.module.css';

/** What stands below a film of which nothing is known yet. */
export const AboutSoon = () => (
  <Skeleton className={page.about}>
    <SkeletonLoader className={page.ad} height={92} />
    <div className={author.author}>
      <SkeletonLoader width={44} height={44} radius={22} />
      <div className={author.soon}>
        <SkeletonLoader width={90} height={16} />
        <SkeletonLoader width={130} height={12} />
      </div>
      <SkeletonLoader width={76} height={32} radius={16} />
    </div>
    <div className={panel.panel}>
      <SkeletonLoader width={180} height={22} />
      <div className={panel.facts}>
        <SkeletonLoader width={230} height={18} />
      </div>
      <div className={panel.actions}>
        {[0, 1, 2, 3].map((at) => (
          <SkeletonLoader key={at} height={60} radius={12} />
        ))}
      </div>
    </div>
  </Skeleton>
);
