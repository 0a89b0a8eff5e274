/*
 * Draws a full-screen advertisement in one of two forms, decided by whether a controller is given.
 * With one, the film plays and a tap on it pauses or goes on, so only the button below opens the
 * advertisement. Without one, a picture is shown and the whole of it can be pressed as well. Views
 * and taps are reported with the name of the place, which follows the same choice.
 */
import { ChevronRight } from 'lucide-react';
import { memo, useEffect } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { useStore } from '@/core/state/use_store';
import type { ShortVideoAd } from '@/domain/models/ad';
import { protectedPicture } from '@/domain/protected_picture';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import { AdMark } from '@/kit/widgets/marks';
import { AdService } from '@/shared/advertising/ad_service';
import { UserAvatar } from '@/shared/people/user_avatar';
import type { FilmController } from '@/shared/player/column/film_controller';
import { FilmPicture } from '@/shared/player/column/film_picture';
import { FilmState } from '@/shared/player/column/film_state';
import { TapArea } from '@/shared/player/column/tap_area';
import styles from './film_ad.module.css';
import page from './video_page.module.css';

interface AdPageProps {
  ad: ShortVideoAd;
  /** Undefined where the advertisement is only a picture. */
  controller: FilmController | undefined;
  isChosen: boolean;
}

/**
 * Web addresses and paths that end in a file extension are used as they stand, the rest goes
 * through coverPath: "a/b.jpg" stays, "a/b" is converted.
 */
const whole = (path: string) => (/^https?:|\.\w+$/.test(path) ? path : coverPath(path, 2));

/** An advertisement between two videos. It counts as seen when it is chosen, and opens at its button or picture. */
export const AdPage = memo(({ ad, controller, isChosen }: AdPageProps) => {
  const { author_name, author_avatar, button_text, cover_url } = ad.ext_info;
  const place = controller ? '短视频视频广告' : '短视频插入广告';
  // Being drawn is not enough, as a page can be drawn without being chosen. Coming back to the
  // advertisement turns isChosen true again and reports another view.
  useEffect(() => {
    if (isChosen) void AdStatisticsService.reportView(ad.id, place);
  }, [ad, place, isChosen]);

  // The button passes a place of its own, in both forms. The handlers call this through arrow
  // functions, otherwise the click event would arrive as the place.
  const open = (from = place) => AdService.tapAd(ad, from);
  return (
    <article className={page.page} aria-label={`广告：${ad.name}`} data-testid="feed_ad">
      {controller ? (
        <>
          <FilmPicture film={controller.film} cover={coverPath(cover_url, 2)} />
          <div className={page.shade} />
          <Film controller={controller} />
        </>
      ) : (
        <>
          <KxCachedImage path={whole(cover_url || ad.image_url)} className={styles.picture} />
          <div className={page.shade} />
          <button type="button" aria-label={ad.name} className={styles.press} onClick={() => open()} />
        </>
      )}
      <div className={styles.about}>
        <p className={styles.by}>
          <UserAvatar
            id={ad.id}
            size={32}
            address={
              author_avatar &&
              (/^https?:|\.\w+$/.test(author_avatar) ? author_avatar : author_avatar + protectedPicture)
            }
          />
          <b>{author_name || ad.name}</b>
          <AdMark />
        </p>
        <p className={styles.words}>{ad.description || ad.name}</p>
        <button type="button" className={styles.open} onClick={() => open('短视频插入广告-按钮')}>
          {button_text || '查看详情'}
          <Icon of={ChevronRight} size={16} />
        </button>
      </div>
    </article>
  );
});

/**
 * A component of its own because the hook below needs a controller, which a picture advertisement
 * lacks, and a hook must not be called conditionally. A pause also redraws just this part and not
 * the whole page.
 */
function Film({ controller }: { controller: FilmController }) {
  const isPaused = useStore(controller, (state) => state.isPaused);
  return (
    <>
      <TapArea label={isPaused ? '播放' : '暂停'} onTap={() => controller.toggle()} />
      <FilmState controller={controller} />
    </>
  );
}
