import { Volume2 } from 'lucide-react';
import { memo, useState } from 'react';
import { useStore } from '@/core/state/use_store';
import { showComments } from '@/shared/comments/comment_sheet';
import { CantPlay } from '@/shared/player/cant_play/cant_play';
import { FaultView } from '@/shared/player/controls/fault_view';
import { openPauseAd, ShortFormPauseAd } from '@/shared/player/pause_ad/short_form_pause_ad';
import type { NativeShortFormVideoController } from '@/shared/player/short_form/native_short_form_video_controller';
import { viewerActions } from '@/shared/viewer/viewer_actions';
import { Icon } from '@/shared/widgets/icon';
import { PlayMark } from '@/shared/widgets/own_icons';
import { Spinner } from '@/shared/widgets/spinner';
import { AboutVideo } from './about_video';
import type { FilmController } from './film_controller';
import { FilmPicture } from './film_picture';
import { FilmProgress } from './film_progress';
import { SideBar } from './side_bar';
import { TapArea } from './tap_area';
import styles from './video_page.module.css';

/** One video over the whole screen, with everything that belongs to it. */
export const VideoPage = memo(({ film }: { film: FilmController }) => {
  const { video } = film;
  const [isHeld, setHeld] = useState(false);
  const { isPaused, isOffered } = useStore(film, ({ isPaused, isOffered }) => ({ isPaused, isOffered }));
  return (
    <article className={styles.page} aria-label={video.title} data-held={isHeld || undefined}>
      <FilmPicture film={film} />
      <div className={styles.shade} />
      <TapArea
        label={isPaused ? '播放' : '暂停'}
        onTap={() => film.toggle()}
        onDoubleTap={() => viewerActions.like(video.hash, true)}
      />
      <FilmState film={film} />
      {isOffered && (
        <div className={styles.offer} data-testid="preview_end">
          <CantPlay video={video} code={2} onPreview={() => void film.preview()} onUnlock={() => film.unlock()} />
        </div>
      )}
      <div className={styles.around}>
        <AboutVideo video={video} />
        <SideBar video={video} onComment={() => showComments(video)} />
      </div>
      {!isOffered && (
        <div className={styles.progress}>
          <FilmProgress film={film} onHold={setHeld} />
        </div>
      )}
    </article>
  );
});

/** From here on it is hardly the network's fault alone. */
const manyFailures = 8;

/** What the film says of itself: paused, on its way, or why it cannot go on. */
export function FilmState({ film }: { film: FilmController }) {
  const { player, isPaused, failures, isOffered, pauseAd } = useStore(film);
  if (isOffered) return null;
  if (pauseAd)
    return (
      <div className={styles.ad}>
        <ShortFormPauseAd
          ad={pauseAd}
          onClose={() => film.closePauseAd()}
          onTap={() => {
            film.closePauseAd();
            openPauseAd(pauseAd);
          }}
        />
      </div>
    );
  if (isPaused)
    return (
      <span className={styles.paused} data-testid="film_paused">
        <Icon of={PlayMark} size={72} />
      </span>
    );
  return (
    <>
      {failures > 0 ? (
        <p className={styles.waiting} role="status">
          <Spinner size={16} />
          {failures > manyFailures ? '视频暂时无法播放，仍在重试' : '网络不给力，正在重新连接'}
        </p>
      ) : (
        player && <FaultView core={player.core} />
      )}
      {player && <Silence player={player} />}
    </>
  );
}

/** Some engines let no page sound before it was touched. Any touch does; this says so. */
function Silence({ player }: { player: NativeShortFormVideoController }) {
  const isSilenced = useStore(player.core, (value) => value.isSilenced);
  return isSilenced ? (
    <button type="button" className={styles.silence}>
      <Icon of={Volume2} size={16} />
      点按打开声音
    </button>
  ) : null;
}
