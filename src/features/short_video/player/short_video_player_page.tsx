/*
 * Shows what the player's controller has reached: the feed, a failure with a way back, or a
 * waiting view while there is neither. The controller is built from the route's arguments, and its
 * state alone decides which of the three is drawn. The header stays in all of them, so that back
 * and search work while a video is still being looked up.
 */
import { Search } from 'lucide-react';
import { useLayoutEffect } from 'react';
import { navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { BackButton } from '@/kit/widgets/back_button';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { ErrorView } from '@/kit/widgets/status_view';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import { VerticalFeed } from '../feed/vertical_feed';
import { ShortVideoPlayerController } from './short_video_player_controller';
import styles from './short_video_player_page.module.css';

/** Short videos opened from a list, a message or a link. */
export function ShortVideoPlayerPage({ args }: RouteProps<'/shortvideo_player'>) {
  const controller = usePageController(() => new ShortVideoPlayerController(args));
  const { feed, failure, canRetry } = useStore(controller);
  const entry = useEntry();
  // A layout effect runs before the browser paints, so the icons are switched before the dark page
  // is first seen.
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
  }, [entry]);
  // An empty `failure` means waiting: when a retry runs, `look` empties the text and the waiting
  // view returns. Arguments without a video or hash leave `canRetry` false, so only 返回 is offered.
  return (
    <div className={styles.page} data-theme="dark">
      {feed ? (
        <VerticalFeed feed={feed} label="短视频" />
      ) : (
        <div className={styles.state}>
          {failure ? (
            <ErrorView
              text={failure}
              retry={canRetry ? () => void controller.look() : undefined}
              action={{ text: '返回', run: () => entry.close() }}
            />
          ) : (
            <FilmOnItsWay />
          )}
        </div>
      )}
      <header className={styles.header}>
        <h1 hidden>短视频</h1>
        <BackButton onClick={() => entry.close()} />
        <IconButton label="搜索" onClick={() => void navigator.push('/search')}>
          <Icon of={Search} size={23} />
        </IconButton>
      </header>
    </div>
  );
}
