/*
 * Puts the film of a post into its card. The source is worked out from the thread, a Film prepares
 * it and in time gives a player, and until then the cover stands there with a sign of waiting or
 * of loss. Once there is a player, the same one serves the view, the control bar and the full
 * screen. The shape of the cover helps to choose the full screen mode before the film's own size
 * is known.
 */
import { Expand, Maximize } from 'lucide-react';
import { useEffect, useRef } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { Thread } from '@/domain/models/community';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { ControlBar } from '@/shared/player/controls/control_bar';
import { FilmOnItsWay } from '@/shared/player/controls/film_on_its_way';
import { Film, type FilmSource, filmGone } from '@/shared/player/film';
import { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import { LongFormVideoView } from '@/shared/player/long_form/long_form_video_view';
import { filmCover, filmHash } from '@/shared/threads/thread_media';
import { openCommunityVideo } from './community_video';
import styles from './thread_film.module.css';
import { CommunityVideoModeResolver } from './video_mode';

/** Older posts name an address, all others the hash of a video. */
function sourceOf(thread: Thread): FilmSource | undefined {
  // The hash wins where a post has both.
  const hash = filmHash(thread);
  if (hash) return { hash };
  const { video_url: address } = thread;
  if (!address) return undefined;
  // An address that starts with http: or https: is used as it is; anything else is taken as a path
  // and put behind the resource server, with no slash added between them.
  return { path: /^https?:/.test(address) ? address : ServerConfig.appConfig.res_server + address };
}

/** The video of a post, if it has one: another one where the post has come anew with another. */
export function ThreadFilm({ thread }: { thread: Thread }) {
  const source = sourceOf(thread);
  // The source is a new object at each drawing, so the key is built from its values. A reloaded
  // post with the same hash keeps its box and its player, while another hash mounts a new box with
  // a new film.
  return source ? <FilmBox key={Object.values(source).join()} thread={thread} source={source} /> : null;
}

/**
 * Handed to the Film, which calls it with a path and the position to start from.
 */
const makePlayer = (path: string, startPosition: number) => new LongFormVideoController({ path, startPosition });

/** Plays where it stands, and in full screen from there on. */
function FilmBox({ thread, source }: { thread: Thread; source: FilmSource }) {
  const film = useOwned(() => new Film(source, makePlayer));
  const { player, isGone } = useStore(film);
  // Kept in a ref, since writing it need not draw anything; the full screen button asks for it
  // again when pressed.
  const coverRatio = useRef<number>(undefined);
  useEffect(() => {
    // Started in an effect and not while drawing, so it begins after the box is mounted.
    void film.prepare();
  }, [film]);

  // Used in both states: alone while the film is on its way, then as the placeholder of the
  // player's view.
  const cover = (
    <KxCachedImage
      path={filmCover(thread)}
      errorView={<span />}
      onLoad={({ naturalWidth, naturalHeight }) => {
        // A cover of 720 by 1280 gives 0.5625.
        coverRatio.current = naturalWidth / naturalHeight;
      }}
    />
  );
  // No player yet, or none to come: isGone tells which, and swaps the sign of waiting for an
  // alert.
  if (!player)
    return (
      <div className={styles.film}>
        {cover}
        {isGone ? (
          <span className={styles.waiting} role="alert">
            {filmGone}
          </span>
        ) : (
          <FilmOnItsWay />
        )}
      </div>
    );
  return (
    <div className={styles.film} data-testid="thread_film">
      <LongFormVideoView player={player} placeholder={cover} />
      <ControlBar player={player} hasFullScreen={false} onPlay={() => film.play()} />
      <FullScreenButton thread={thread} player={player} coverRatio={() => coverRatio.current} />
    </div>
  );
}

interface FullScreenButtonProps {
  thread: Thread;
  player: LongFormVideoController;
  coverRatio: () => number | undefined;
}

function FullScreenButton({ thread, player, coverRatio }: FullScreenButtonProps) {
  // Watched so that the icon is drawn again when the size or the length becomes known.
  const { width, height, duration } = useStore(player.core, ({ width, height, duration }) => ({
    width,
    height,
    duration,
  }));
  // A function, because it is asked twice: while drawing, for the icon, and again at the press,
  // when the cover may have loaded since. With a height of 0 there is nothing to divide by, so the
  // ratio of the cover is used, which can still be undefined.
  const modeNow = () =>
    CommunityVideoModeResolver.resolve(thread, height > 0 ? width / height : coverRatio(), duration);
  return (
    <IconButton
      label="全屏"
      className={styles.full}
      onClick={() => openCommunityVideo(player, modeNow(), thread.content)}
    >
      <span>
        <Icon of={modeNow() === 'short' ? Expand : Maximize} size={21} />
      </span>
    </IconButton>
  );
}
