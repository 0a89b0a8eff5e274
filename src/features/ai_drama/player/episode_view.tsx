/*
 * Draws one episode from the state of its controller: a film, an error with a retry, a paywall, or
 * the wait for the service's word. The controller decides which of them holds, and this view only
 * passes taps back to it. Pausing works before the film is there as well: the controller keeps
 * that wish and hands it to the film when it makes one. From then on the film's own state counts.
 */
import { memo } from 'react';
import { useStore } from '@/core/state/use_store';
import type { AiDrama } from '@/domain/models/ai_drama/drama';
import type { FilmController } from '@/shared/player/column/film_controller';
import { FilmPicture } from '@/shared/player/column/film_picture';
import { FilmState, PausedMark } from '@/shared/player/column/film_state';
import { TapArea } from '@/shared/player/column/tap_area';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import type { EpisodeController } from './episode_controller';
import styles from './episode_view.module.css';
import { AiDramaPurchasePanel } from './purchase/purchase_panel';

interface AiDramaEpisodeViewProps {
  drama: AiDrama;
  controller: EpisodeController;
  onPurchased: () => void;
  onOpenEpisodes: () => void;
}

/** One episode over the whole screen: its film, or why there is none. */
export const AiDramaEpisodeView = memo(
  ({ drama, controller, onPurchased, onOpenEpisodes }: AiDramaEpisodeViewProps) => {
    // visits is only passed on to the purchase panel, where a new number makes it fetch the offer
    // again.
    const { film, isPaused, isLocked, error, visits } = useStore(controller);
    // The record is a plain field and not part of the store's state, so replacing it does not
    // redraw the view by itself.
    const { id, episodeNo } = controller.episode;
    return (
      <article className={styles.page} aria-label={`${drama.title} 第${episodeNo}集`}>
        <div className={film && !isLocked ? styles.picture : styles.cover}>
          <FilmPicture film={film?.film} cover={drama.cover} fills />
        </div>
        {film && <Playing film={film} />}
        {error !== '' && (
          <div className={styles.error} role="alert">
            <p>{error}</p>
            <button type="button" data-testid="ai_drama_episode_retry" onClick={controller.retry}>
              重试
            </button>
          </div>
        )}
        {isLocked && (
          <div className={styles.paywall} data-testid="ai_drama_episode_paywall">
            <AiDramaPurchasePanel
              dramaId={drama.id}
              episodeId={id}
              visits={visits}
              onPurchased={onPurchased}
              onOpenEpisodes={onOpenEpisodes}
            />
          </div>
        )}
        {!film && !isLocked && error === '' && (
          <>
            <TapArea label={isPaused ? '播放' : '暂停'} onTap={controller.toggle} />
            {isPaused ? <PausedMark /> : <FilmOnItsWay />}
          </>
        )}
      </article>
    );
  },
);

/**
 * A component of its own because a hook needs a film to subscribe to. It is mounted only with one,
 * and a pause redraws this part instead of the whole episode.
 */
function Playing({ film }: { film: FilmController }) {
  const isPaused = useStore(film, (state) => state.isPaused);
  return (
    <>
      <TapArea label={isPaused ? '播放' : '暂停'} onTap={() => film.toggle()} />
      <FilmState controller={film} />
    </>
  );
}
