/*
 * Takes a player that already runs inside a post and shows it on a page of its own. Opening turns
 * the screen, hides the system bars and starts the film; when the entry's result arrives, the
 * screen is restored and the player, if it still lives, is paused. The player is borrowed, never
 * disposed here, so its position carries over both ways. The page reads size, time and playing
 * state from the player's core.
 */
import { ChevronLeft, Pause, Play } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { VideoSurface } from '@/core/playback/engine/video_surface';
import { type Entry, navigator } from '@/core/router/navigator';
import { restoreScreen } from '@/core/services/device/screen';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { phone } from '@/platform/phone';
import { FaultView } from '@/shared/player/controls/fault_view';
import { FilmProgress } from '@/shared/player/controls/progress/film_progress';
import type { LongFormVideoController } from '@/shared/player/long_form/long_form_video_controller';
import styles from './community_video.module.css';
import type { CommunityVideoFullscreenMode } from './video_mode';

/**
 * Stand in for the title where a post has no text.
 */
const titles = { short: '社区短视频', long: '社区长视频' };
/** Higher pictures fill an upright screen; of all others too much would be cut away. */
const fillsUpTo = 0.68;

/** "1:05": minutes are not padded here. */
const timeText = (seconds: number) => FormatUtils.formatDuration(seconds).replace(/^0/, '');

/**
 * Shared by all posts, as there is one screen. It is set before the page opens, so a quick second
 * tap cannot put another page over the same player.
 */
let isOpen = false;

/** Gives a post's film the whole screen; it goes on there, and stands still at the same place when it comes back. */
export function openCommunityVideo(
  player: LongFormVideoController,
  mode: CommunityVideoFullscreenMode,
  title: string,
): void {
  if (isOpen) return;
  isOpen = true;
  phone.allowOrientations([mode === 'short' ? 'portrait' : 'landscape']);
  // The other values of the bars are copied, so that their visibility alone changes.
  phone.systemBars.value = { ...phone.systemBars.value, visible: false };
  const entry = navigator.open({
    kind: 'page',
    name: 'community_video',
    transition: 'fade',
    enlarges: true,
    view: (entry) => (
      <CommunityVideoFullscreenPage player={player} mode={mode} title={title || titles[mode]} entry={entry} />
    ),
  });
  // Short films repeat here. The element is the one the post uses as well, so the loop has to be
  // taken off again on the way back.
  player.core.element.loop = mode === 'short';
  // A browser may refuse to start a film; the refusal is swallowed, and the play button remains to
  // try again.
  player.play().catch(() => {});
  // Tied to the entry's result rather than to the back button, so that the cleanup does not depend
  // on that button.
  void entry.result.then(() => {
    isOpen = false;
    restoreScreen();
    // The flag and the screen are put right in any case, but the post may have gone meanwhile and
    // taken its player along; a disposed one is left alone.
    if (player.core.disposed) return;
    player.core.element.loop = false;
    void player.pause();
  });
}

interface CommunityVideoProps {
  player: LongFormVideoController;
  mode: CommunityVideoFullscreenMode;
  title: string;
  entry: Entry;
}

function CommunityVideoFullscreenPage({ player, mode, title, entry }: CommunityVideoProps) {
  const { core } = player;
  // Cut down to whole seconds: 65.2 and 65.9 both read "1:05".
  const { position, duration, width, height } = useStore(core, ({ position, duration, width, height }) => ({
    position: Math.floor(position),
    duration: Math.floor(duration),
    width,
    height,
  }));
  const isPlaying = useStore(core, () => player.isPlaying);
  // Hidden controls are inert as well, so taps and focus pass them by and reach the button behind,
  // which brings them back.
  const [areShown, setShown] = useState(true);
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
  }, [entry]);
  // A short film of 720 by 1280 has the ratio 0.5625 and fills the screen; a square one has 1 and
  // is shown whole, as is any long one. A height of 0 means the size is not known yet: it counts
  // as upright, and 0 / 0 is never compared.
  const fills = mode === 'short' && (height === 0 || width / height <= fillsUpTo);
  return (
    <section className={styles.page} data-theme="dark" aria-label={title}>
      <VideoSurface core={core} fit={fills ? 'cover' : 'contain'} />
      <button
        type="button"
        aria-label={areShown ? '隐藏播放控件' : '显示播放控件'}
        className={styles.ground}
        onClick={() => setShown(!areShown)}
      />
      <FaultView core={core} />
      <div className={styles.controls} data-shown={areShown} inert={!areShown}>
        <header>
          <IconButton label="退出全屏" className={styles.round} onClick={() => entry.close()}>
            <Icon of={ChevronLeft} size={24} />
          </IconButton>
          <h1>
            <EmojiText>{title}</EmojiText>
          </h1>
        </header>
        <IconButton
          label={isPlaying ? '暂停' : '播放'}
          className={`${styles.round} ${styles.play}`}
          onClick={() => void (isPlaying ? player.pause() : player.play().catch(() => {}))}
        >
          <Icon of={isPlaying ? Pause : Play} size={38} filled />
        </IconButton>
        <footer>
          <p className={styles.times}>
            <span>{timeText(position)}</span>
            <span>{duration > 0 ? timeText(duration) : '--:--'}</span>
          </p>
          <FilmProgress player={player} />
        </footer>
      </div>
    </section>
  );
}
