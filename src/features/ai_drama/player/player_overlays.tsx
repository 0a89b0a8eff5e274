/*
 * Draws the controls that lie over a playing episode: the top bar, the column of actions, the
 * words about the drama and the bottom bar. They hold almost no state. Likes and favourites come
 * from the viewer's marks, with the drama's own values handed in beside them, and a press goes out
 * through dramaActions. What concerns the whole player, such as the sheet and the cleared screen,
 * goes back to the page through callbacks.
 */
import { ChevronRight, Clock, Heart, Maximize, Minimize, Star } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { withFrame } from '@/core/services/monitoring/drawn_frames';
import { marks, useMark, useMarkCount } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import { AiDrama, AiDramaAuthor } from '@/domain/models/ai_drama/drama';
import { BackButton } from '@/kit/widgets/back_button';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { AuthorAvatar, openAuthor } from '@/shared/dramas/author_row';
import { dramaActions } from '@/shared/dramas/drama_actions';
import { Bubble, Reply } from '@/shared/player/column/column_icons';
import { SideAction } from '@/shared/player/column/side_action';
import { SideColumn } from '@/shared/player/column/side_column';
import styles from './player_overlays.module.css';
import { showDramaComments } from './sheets/drama_comments';
import { chooseDramaSpeed } from './sheets/playback_speed';

/** The way back; with an episode also its number and the speed. */
export const AiDramaPlayerTopBar = ({ episodeNo }: { episodeNo?: number }) => (
  <header className={styles.top}>
    <BackButton data-testid="ai_drama_player_back" />
    {episodeNo !== undefined && (
      <>
        <h1>第{episodeNo}集</h1>
        <IconButton
          label="播放倍率"
          className={styles.speed}
          data-testid="ai_drama_player_speed"
          onClick={() => void chooseDramaSpeed()}
        >
          <span>
            <Icon of={Clock} size={20} />
          </span>
        </IconButton>
      </>
    )}
  </header>
);

/**
 * A count below zero is shown as 0, so -1 never reaches the screen.
 */
const count = (value: number) => FormatUtils.formatNum(Math.max(0, value));

/**
 * An author who is not available still has a picture here, but its button is disabled and has a
 * neutral label. The section with the title leaves such an author out altogether.
 */
export function AiDramaSideActions({ drama }: { drama: AiDrama }) {
  const { id, author, commentCount } = drama;
  // The mark is keyed by the drama's id, and the comment sheet uses the same key for its like. The
  // press below asks for the opposite of what is drawn, so it names the wanted state and not just
  // a change.
  const likes = useMarkCount(marks.likedDrama(id), drama.isLike, drama.likeCount);
  // Only whether it is on matters here: this action shows a word where the others show a count.
  const isFavorite = useMark(marks.favouritedDrama(id), drama.isFavorite);
  return (
    <SideColumn above={76}>
      <button
        type="button"
        aria-label={AiDramaAuthor.isAvailable(author) ? `${author.userName}的主页` : '作者'}
        className={styles.face}
        data-testid="ai_drama_side_poster"
        disabled={!AiDramaAuthor.isAvailable(author)}
        onClick={() => openAuthor(author)}
      >
        <AuthorAvatar author={author} size={48} />
      </button>
      <SideAction
        label="点赞"
        icon={Heart}
        isOn={likes.isOn}
        look="like"
        testId="ai_drama_side_like"
        onPress={() => dramaActions.like(id, !likes.isOn)}
      >
        {count(likes.count)}
      </SideAction>
      <SideAction label="评论" icon={Bubble} testId="ai_drama_side_comment" onPress={() => showDramaComments(drama)}>
        {count(commentCount)}
      </SideAction>
      <SideAction
        label="收藏"
        icon={Star}
        isOn={isFavorite}
        look="favourite"
        testId="ai_drama_side_favorite"
        onPress={() => void dramaActions.favorite(id, !isFavorite)}
      >
        {isFavorite ? '已收藏' : '收藏'}
      </SideAction>
      <SideAction
        label="分享"
        icon={Reply}
        testId="ai_drama_side_share"
        onPress={() => void navigator.push('/my/publicity')}
      >
        分享
      </SideAction>
    </SideColumn>
  );
}

/** Who made the drama, what it is called, and the beginning of what it is about. */
export function AiDramaInfoSection({ drama, onOpenIntro }: { drama: AiDrama; onOpenIntro: () => void }) {
  const { author, title, intro } = drama;
  // Stays null while the intro is empty, because the paragraph is not drawn then.
  const words = useRef<HTMLSpanElement>(null);
  // Decides whether the button for the full intro is needed; until the text has been measured it
  // is not shown.
  const [isCut, setCut] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another length.
  useEffect(
    () =>
      withFrame(() => {
        // The text has to be laid out before it can be measured, hence the wait for a frame. Words
        // 520 pixels wide in a box of 300 are cut; 300 in 300 are not. Without an intro both are
        // 0, which also counts as not cut. What withFrame returns becomes the effect's cleanup.
        const { scrollWidth, clientWidth } = words.current ?? { scrollWidth: 0, clientWidth: 0 };
        setCut(scrollWidth > clientWidth);
      }),
    [intro],
  );
  return (
    <div className={styles.about}>
      {AiDramaAuthor.isAvailable(author) && (
        <button type="button" className={styles.by} onClick={() => openAuthor(author)}>
          @{author.userName}
        </button>
      )}
      <h2>{title}</h2>
      {intro !== '' && (
        <p>
          <span ref={words}>{intro}</span>
          {isCut && (
            <button type="button" className={styles.expand} data-testid="ai_drama_info_expand" onClick={onOpenIntro}>
              展开
            </button>
          )}
        </p>
      )}
    </div>
  );
}

/**
 * The page owns isClean; the bar shows it and reports the press.
 */
interface AiDramaPlayerBottomBarProps {
  drama: AiDrama;
  isClean: boolean;
  onEpisodes: () => void;
  onClean: () => void;
}

/**
 * Stays on a cleared screen, since its second button is the way back from it. That button keeps
 * one label in both states and tells them apart through aria-pressed; only the icon changes.
 */
export const AiDramaPlayerBottomBar = ({ drama, isClean, onEpisodes, onClean }: AiDramaPlayerBottomBarProps) => (
  <footer className={styles.bottom}>
    <button type="button" data-testid="ai_drama_bottom_episodes" onClick={onEpisodes}>
      选集 · {AiDrama.episodeCountLabel(drama)}
      <Icon of={ChevronRight} />
    </button>
    <button
      type="button"
      aria-label="清屏"
      aria-pressed={isClean}
      data-testid="ai_drama_bottom_clean"
      onClick={onClean}
    >
      <Icon of={isClean ? Minimize : Maximize} />
    </button>
  </footer>
);
