/*
 * Stacks the layers of one video page: picture, shade, tap area, the film's state, an offer where
 * the free part has ended, the words and actions around it, and the progress bar. Playing and
 * pausing are left to the controller, whose store and whose film's store decide which layers
 * appear. The only state kept here is whether the progress bar is held, which the page passes to
 * its styles as data-held.
 */
import { memo, useCallback, useState } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { useStore } from '@/core/state/use_store';
import type { VideoModel } from '@/domain/models/video';
import { Later } from '@/kit/widgets/later';
import { showComments } from '@/shared/comments/comment_sheet';
import { viewerActions } from '@/shared/people/viewer_actions';
import { CantPlay } from '@/shared/player/cant_play/cant_play';
import type { FilmController } from '@/shared/player/column/film_controller';
import { FilmPicture } from '@/shared/player/column/film_picture';
import { FilmState } from '@/shared/player/column/film_state';
import { TapArea } from '@/shared/player/column/tap_area';
import { FilmProgress } from '@/shared/player/controls/progress/film_progress';
import { AboutVideo } from './about_video';
import { SideBar } from './side_bar';
import styles from './video_page.module.css';

/** One video over the whole screen, with everything that belongs to it. */
export const VideoPage = memo(({ video, controller }: { video: VideoModel; controller: FilmController }) => {
  const { film } = controller;
  const [isHeld, setHeld] = useState(false);
  // isNear decides whether the picture is given the path of the cover, so a page that is drawn but
  // not near does without it.
  const { isPaused, isNear } = useStore(controller, ({ isPaused, isNear }) => ({ isPaused, isNear }));
  // The offer and the progress bar exclude each other: isOffered brings the one and removes the
  // other, which also needs a player.
  const { player, isOffered } = useStore(film, ({ player, isOffered }) => ({ player, isOffered }));
  // Stays the same function for one controller, so drawing the page again does not look like a new
  // onHold to the progress bar.
  const hold = useCallback(
    (isHeld: boolean) => {
      setHeld(isHeld);
      // Seeking and the advertisement of a pause do not go together: taking hold of the bar closes
      // it, and letting go does not bring it back.
      if (isHeld) controller.closePauseAd();
    },
    [controller],
  );
  // A double tap likes with a fixed true, so repeating it never takes the like away; only the
  // button in the side bar switches it. In the offer, onPreview plays the free part again, while
  // onUnlock resumes the film after a purchase.
  return (
    <article className={styles.page} aria-label={video.title} data-held={isHeld || undefined}>
      <FilmPicture film={film} cover={isNear ? coverPath(video.image, 2) : ''} />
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
      <Later>
        <div className={styles.around}>
          <AboutVideo video={video} />
          <SideBar video={video} onComment={() => showComments(video)} />
        </div>
      </Later>
      {player && !isOffered && (
        <div className={styles.progress}>
          <FilmProgress key={player.config.path} player={player} onHold={hold} />
        </div>
      )}
    </article>
  );
});
