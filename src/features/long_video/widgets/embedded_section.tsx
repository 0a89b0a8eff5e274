import { WhenNear } from '@/kit/visibility/when_near';
import { PageCode, PageView } from '@/kit/widgets/page_view';
import { AdSlot } from '@/shared/advertising/ad_slot';
import styles from './embedded_section.module.css';

const shortVideos = new PageCode(() => import('./random_short_video').then((code) => code.RandomShortVideo));

/** Stands between long videos: an advertisement where there is one, and a strip of short videos. */
export const EmbeddedSection = ({ seed }: { seed: number }) => (
  <>
    <AdSlot isFar position="long_video_list_embed" className={styles.ad!} seed={seed} />
    <p className={styles.divider}>精彩小视频</p>
    <div className={styles.strip} data-testid="short_strip">
      <WhenNear className={styles.waiting}>{() => <PageView code={shortVideos} args={undefined} />}</WhenNear>
    </div>
  </>
);
