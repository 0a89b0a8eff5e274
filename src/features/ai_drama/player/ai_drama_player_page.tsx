/*
 * Plays the episodes of one drama in a vertical pager, with the controls laid over it. The page
 * owns the controller, tells it whether this page is the current one, and draws the player once a
 * detail is there with neither loading nor an error. The current index lives in the controller:
 * the pager reports a choice through setCurrentIndex and is drawn again from the stored value. The
 * overlay then follows a chain of stores, from the index to the episode's controller, to its film,
 * to the film's player, and each link may still be undefined.
 */
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useRenewal } from '@/core/router/use_renewal';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import type { AiDramaDetail, AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import { VerticalPager, type VerticalPagerHandle } from '@/kit/sliding/vertical_pager';
import { ErrorView, LoadingView } from '@/kit/widgets/status_view';
import { FilmPicture } from '@/shared/player/column/film_picture';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import { FilmProgress } from '@/shared/player/controls/progress/film_progress';
import { useFilmKeys } from '@/shared/player/controls/use_film_keys';
import { AiDramaEpisodeSheet } from '../episodes/episode_sheet';
import { AiDramaPlayerController } from './ai_drama_player_controller';
import styles from './ai_drama_player_page.module.css';
import type { EpisodeController } from './episode_controller';
import { AiDramaEpisodeView } from './episode_view';
import { AiDramaInfoSection, AiDramaPlayerBottomBar, AiDramaPlayerTopBar, AiDramaSideActions } from './player_overlays';
import { AiDramaIntroTab } from './sheets/intro_tab';

/** A drama's episodes one below the other, over the whole screen. It is dark in both themes. */
export function AiDramaPlayerPage({ args }: RouteProps<'/ai_drama/player'>) {
  const controller = usePageController(() => new AiDramaPlayerController(args));
  const { detail, loading, errorMessage } = useStore(controller);
  const entry = useEntry();

  // A layout effect runs before the browser paints, so the bar icons are light from the first dark
  // picture on.
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
  }, [entry]);
  // The direct call reports how things stand at mount; the subscription reports later changes, and
  // its return value ends it when the page goes.
  useEffect(() => {
    const follow = () => controller.setVisible(entry.isCurrent.value);
    follow();
    return entry.isCurrent.subscribe(follow);
  }, [controller, entry]);
  // Either event can change which episodes this viewer may watch.
  useRenewal(['purchases', 'membership'], () => controller.reload());

  // An error comes before the cover, and the cover before the plain loading view. Whenever loading
  // or an error replaces the player, its local state goes too, so a cleared screen is back to
  // normal afterwards.
  return (
    <div className={styles.page} data-theme="dark">
      {detail && !loading && errorMessage === '' ? (
        <Player controller={controller} detail={detail} />
      ) : (
        <>
          {errorMessage !== '' ? (
            <ErrorView text={errorMessage} retry={() => void controller.load()} />
          ) : args?.cover ? (
            <Cover path={args.cover} />
          ) : (
            <LoadingView />
          )}
          <AiDramaPlayerTopBar />
        </>
      )}
    </div>
  );
}

/** As the first episode will show it. */
const Cover = ({ path }: { path: string }) => (
  <>
    <FilmPicture film={undefined} cover={path} fills />
    <FilmOnItsWay />
  </>
);

const keyOf = ({ id }: AiDramaEpisode) => id;

function Player({ controller, detail }: { controller: AiDramaPlayerController; detail: AiDramaDetail }) {
  const { drama, episodes } = detail;
  const currentIndex = useStore(controller, (state) => state.currentIndex);
  // The index must lie within the list, so an empty list must not get this far.
  const current = episodes[currentIndex]!;
  const episode = controller.controllerOf(current);
  const isLocked = useStore(episode, (state) => state.isLocked);
  const [isClean, setClean] = useState(false);
  const [isHeld, setHeld] = useState(false);
  const pager = useRef<VerticalPagerHandle>(null);
  const entry = useEntry();

  // The controller moves on through the pager, which only exists here. The ref is read at the time
  // of the call, so without a mounted pager the answer is false.
  useLayoutEffect(() => {
    controller.step = () => pager.current?.step(1) ?? false;
  }, [controller]);
  useFilmKeys(controller);

  // Reads the controller's state when called, not the values of the last render. The callback
  // therefore stays the same from episode to episode, and so do openEpisodes and page, which are
  // built on it.
  const openSheet = useCallback(
    async (initialTab: 'intro' | 'episodes') => {
      const { detail, currentIndex } = controller.state;
      const { drama, episodes } = detail!;
      // Another drama takes the place of this entry, so going back does not lead through each
      // drama that was opened.
      const openDrama = (dramaId: number) => entry.replace('/ai_drama/player', { dramaId });
      const chosen = await AiDramaEpisodeSheet.show({
        drama,
        episodes,
        current: episodes[currentIndex]!.episodeNo,
        initialTab,
        intro: <AiDramaIntroTab drama={drama} onOpenDrama={openDrama} />,
      });
      // Undefined means that no episode was chosen, and the pager stays where it is.
      if (chosen !== undefined) controller.jumpToEpisode(chosen);
    },
    [controller, entry],
  );
  const openEpisodes = useCallback(() => void openSheet('episodes'), [openSheet]);

  // The current index is left out of the dependencies on purpose: with it, each swipe would make a
  // new page function.
  const page = useCallback(
    (one: AiDramaEpisode) => (
      <AiDramaEpisodeView
        drama={drama}
        controller={controller.controllerOf(one)}
        onPurchased={controller.onPurchased}
        onOpenEpisodes={openEpisodes}
      />
    ),
    [controller, drama, openEpisodes],
  );

  // React would write a false data attribute as the text "false", which a selector for its mere
  // presence still matches; undefined leaves it out. A locked episode keeps only the way back,
  // without number or speed. A cleared screen keeps the bottom bar, which holds the button that
  // ends it.
  return (
    <>
      <VerticalPager
        ref={pager}
        label={drama.title}
        items={episodes}
        keyOf={keyOf}
        index={currentIndex}
        onChoose={(index) => controller.setCurrentIndex(index)}
        onPull={(edge) => controller.hintAtEdge(edge === 'top')}
        onAim={controller.column.aim}
        page={page}
      />
      <div className={styles.over} data-held={isHeld || undefined} data-locked={isLocked || undefined}>
        <AiDramaPlayerTopBar episodeNo={isLocked ? undefined : current.episodeNo} />
        {!isLocked && (
          <>
            {!isClean && (
              <>
                {/* Its area for the finger reaches up to what follows, which lies over it. */}
                <div className={styles.progress}>
                  <Progress key={current.id} episode={episode} onHold={setHeld} />
                </div>
                <AiDramaSideActions drama={drama} />
                <AiDramaInfoSection drama={drama} onOpenIntro={() => void openSheet('intro')} />
              </>
            )}
            <AiDramaPlayerBottomBar
              drama={drama}
              isClean={isClean}
              onEpisodes={openEpisodes}
              onClean={() => setClean(!isClean)}
            />
          </>
        )}
      </div>
    </>
  );
}

/**
 * Subscribes to the film alone, so that its arrival redraws this part and not the whole player.
 */
function Progress({ episode, onHold }: { episode: EpisodeController; onHold: (isHeld: boolean) => void }) {
  const film = useStore(episode, (state) => state.film);
  return film ? <ProgressOf film={film} onHold={onHold} /> : null;
}

/**
 * The film may be there before its player is, and until then there is no progress to show.
 */
function ProgressOf({
  film,
  onHold,
}: {
  film: NonNullable<EpisodeController['state']['film']>;
  onHold: (isHeld: boolean) => void;
}) {
  const player = useStore(film.film, (state) => state.player);
  // Holding the bar does two things: the page learns of it and marks the overlay as held, and an
  // advert shown during a pause closes. Letting go only undoes the first.
  const hold = useCallback(
    (isHeld: boolean) => {
      onHold(isHeld);
      if (isHeld) film.closePauseAd();
    },
    [film, onHold],
  );
  // The key is the path, so a player for another path gets a fresh bar without the state of the
  // one before.
  return player ? <FilmProgress key={player.config.path} player={player} onHold={hold} /> : null;
}
