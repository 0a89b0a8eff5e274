import { memo, useCallback, useState } from 'react';
import { useStore } from '@/core/state/use_store';
import { showComments } from '@/shared/comments/comment_sheet';
import { CantPlay } from '@/shared/player/cant_play/cant_play';
import { FaultView } from '@/shared/player/controls/fault_view';
import { FilmProgress } from '@/shared/player/controls/film_progress';
import { Silence } from '@/shared/player/controls/silence';
import { openPauseAd, ShortFormPauseAd } from '@/shared/player/pause_ad/short_form_pause_ad';
import { viewerActions } from '@/shared/viewer/viewer_actions';
import { Icon } from '@/shared/widgets/icon';
import { PlayMark } from '@/shared/widgets/own_icons';
import { Spinner } from '@/shared/widgets/spinner';
import { AboutVideo } from './about_video';
import type { FilmController } from './film_controller';
import { FilmPicture } from './film_picture';
import { SideBar } from './side_bar';
import { TapArea } from './tap_area';
import styles from './video_page.module.css';

/** One video over the whole screen, with everything that belongs to it. */
export const VideoPage = memo(({ controller }: { controller: FilmController }) => {
  const { video, film } = controller;
  const [isHeld, setHeld] = useState(false);
  const isPaused = useStore(controller, (state) => state.isPaused);
  const { player, isOffered } = useStore(film, ({ player, isOffered }) => ({ player, isOffered }));
  const hold = useCallback(
    (isHeld: boolean) => {
      setHeld(isHeld);
      if (isHeld) controller.closePauseAd();
    },
    [controller],
  );
  return (
    <article className={styles.page} aria-label={video.title} data-held={isHeld || undefined}>
      <FilmPicture film={film} image={video.image} />
      <div className={styles.shade} />
      <TapArea
        label={isPaused ? '播放' : '暂停'}
        onTap={() => controller.toggle()}
        onDoubleTap={() => viewerActions.like(video.hash, true)}
      />
      <FilmState controller={controller} />
      {isOffered && (
        <div className={styles.offer} data-testid="preview_end">
          <CantPlay
            video={video}
            code={2}
            onPreview={() => controller.preview()}
            onUnlock={() => controller.resume()}
          />
        </div>
      )}
      <div className={styles.around}>
        <AboutVideo video={video} />
        <SideBar video={video} onComment={() => showComments(video)} />
      </div>
      {player && !isOffered && (
        <div className={styles.progress}>
          <FilmProgress key={player.config.path} player={player} onHold={hold} />
        </div>
      )}
    </article>
  );
});

/** From here on it is hardly the network's fault alone. */
const manyFailures = 8;

/** What the film says of itself: paused, on its way, or why it cannot go on. */
export function FilmState({ controller }: { controller: FilmController }) {
  const { isPaused, pauseAd } = useStore(controller);
  const { player, failures, isOffered } = useStore(controller.film);
  if (isOffered) return null;
  if (isPaused)
    return (
      <>
        <span className={styles.paused} data-testid="film_paused">
          <Icon of={PlayMark} size={72} />
        </span>
        {pauseAd && (
          <div className={styles.ad}>
            <ShortFormPauseAd
              ad={pauseAd}
              onClose={() => controller.closePauseAd()}
              onTap={() => {
                controller.closePauseAd();
                openPauseAd(pauseAd);
              }}
            />
          </div>
        )}
      </>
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
      {player && <Silence core={player.core} />}
    </>
  );
}
