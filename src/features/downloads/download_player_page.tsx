/*
 * Ties a `DownloadPlayerController` to the life of its page and shows what it holds. Any failure
 * text wins over a player, no player yet means the waiting view, and otherwise the film is shown.
 */
import { useEffect } from 'react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { ErrorView } from '@/kit/widgets/status_view';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import { DownloadPlayerController } from './download_player_controller';
import styles from './download_player_page.module.css';

/** Plays what lies on this phone, in full screen from its first picture on; leaving that leaves the page. */
export function DownloadPlayerPage({ args }: RouteProps<'/download_player'>) {
  const entry = useEntry();
  // The controller closes the page through this callback, and the button of the error view closes
  // the same entry. It is owned by the page, so re-rendering keeps the same film.
  const controller = useOwned(() => new DownloadPlayerController(() => entry.close()));
  const { player, failure } = useStore(controller);
  useEffect(() => {
    entry.barIcons.value = 'light';
    // Opening starts in an effect, since it begins work and changes the store, which rendering
    // must not do.
    void controller.open(args?.filename);
  }, [controller, entry, args]);
  return (
    <div className={styles.page} data-theme="dark" data-testid="download_player">
      {failure === '' ? (
        player ? (
          <LongFormVideoView player={player} />
        ) : (
          <FilmOnItsWay />
        )
      ) : (
        <ErrorView text={failure} action={{ text: '返回', run: () => entry.close() }} />
      )}
    </div>
  );
}
