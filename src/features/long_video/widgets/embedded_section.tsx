import { WhenNear } from '@/kit/visibility/when_near';
import { PageCode, PageView } from '@/kit/widgets/page_view';
import { adsAt } from '@/shared/advertising/ads_at';
import { InlineAd } from '@/shared/advertising/inline_ad';
import styles from './embedded_section.module.css';

const shortVideos = new PageCode(() => import('./random_short_video').then((code) => code.RandomShortVideo));

/** Stands between long videos: an advertisement where there is one, and a strip of short videos. */
export function EmbeddedSection({ seed }: { seed: number }) {
  const ads = adsAt('long_video_list_embed');
  return (
    <>
      {ads.length > 0 && (
        <div className={styles.ad}>
          <WhenNear className={styles.waiting}>{() => <InlineAd slotAds={ads} seed={seed} singleRandom />}</WhenNear>
        </div>
      )}
      <p className={styles.divider}>精彩小视频</p>
      <div className={styles.strip} data-testid="short_strip">
        <WhenNear className={styles.waiting}>{() => <PageView code={shortVideos} args={undefined} />}</WhenNear>
      </div>
    </>
  );
}
