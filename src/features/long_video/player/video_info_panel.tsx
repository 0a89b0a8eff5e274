/*
 * Shows a film's title and figures above a row of actions: like, favourite, comment and download.
 * The counts and the viewer's own marks come from hooks that take the film's hash or the film
 * itself, with ext_info supplying the service's figures for likes and favourites. A press goes to
 * viewerActions or opens the comments, and the panel keeps no state of its own.
 */
import { Clock, type LucideIcon, MessageCircle, Play, Star, ThumbsUp, Timer } from 'lucide-react';
import type { ReactNode } from 'react';
import { marks, useLikes, useMarkCount } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { VideoModel } from '@/domain/models/video';
import { Icon } from '@/kit/widgets/icon';
import { useCommentCount } from '@/shared/comments/comment_counts';
import { viewerActions } from '@/shared/people/viewer_actions';
import { DownloadAction } from './download_action';
import { showFilmComments } from './film_comments';
import styles from './video_info_panel.module.css';

/**
 * An action that switches something passes isOn, which becomes aria-pressed. Leaving it out leaves
 * the attribute out too, so a button that merely opens something is not announced as a switch.
 */
interface ActionProps {
  icon: ReactNode;
  /** What it does, where the label is a number. */
  name?: string;
  /**
   * Either a count or the plain word. With the name 点赞 and the label 12, a screen reader gets "点赞
   * 12"; when both are the same word, the visible text is enough and no aria-label is set.
   */
  label: string;
  /** What the viewer has done; undefined for what is only opened. */
  isOn?: boolean;
  onPress: () => void;
}

/** One of the four things to do with a film. */
export const Action = ({ icon, name, label, isOn, onPress }: ActionProps) => (
  <button
    type="button"
    aria-label={name && name !== label ? `${name} ${label}` : undefined}
    className={styles.action}
    aria-pressed={isOn}
    onClick={onPress}
  >
    {icon}
    <span>{label}</span>
  </button>
);

const Fact = ({ icon, children }: { icon: LucideIcon; children: ReactNode }) => (
  <span>
    <Icon of={icon} size={13} />
    {children}
  </span>
);

/**
 * A count of 0 gives the word, so a film without likes shows 点赞 instead of a zero.
 */
const countOr = (count: number, word: string) => (count > 0 ? FormatUtils.formatNum(count) : word);

/** The film's title and figures, and what the viewer may do with it. */
export function VideoInfoPanel({ video }: { video: VideoModel }) {
  // add_time is divided by 1000 and rounded before it is formatted: 90,400 becomes 90.
  const { hash, title, played, add_time, duration, ext_info } = video;
  // The hash is the key for likes and favourites here and in the presses below, so reading and
  // changing must keep using the same one. Each press asks for the opposite of the isOn drawn at
  // that time.
  const likes = useLikes(marks.likedVideo(hash), ext_info);
  const favourites = useMarkCount(marks.favouritedVideo(hash), ext_info.is_favorites, ext_info.favorites_count);
  const comments = useCommentCount(video);
  return (
    <section className={styles.panel}>
      <h1>{title}</h1>
      <p className={styles.facts}>
        <Fact icon={Play}>{FormatUtils.formatNum(played)}播放</Fact>
        <Fact icon={Clock}>{FormatUtils.formatTime(Math.round(add_time / 1000))}</Fact>
        <Fact icon={Timer}>{FormatUtils.formatDuration(duration)}</Fact>
      </p>
      <div className={styles.actions}>
        <Action
          icon={<Icon of={ThumbsUp} size={22} filled={likes.isOn} />}
          name="点赞"
          label={countOr(likes.count, '点赞')}
          isOn={likes.isOn}
          onPress={() => viewerActions.like(hash, !likes.isOn)}
        />
        <Action
          icon={<Icon of={Star} size={22} filled={favourites.isOn} />}
          name="收藏"
          label={countOr(favourites.count, '收藏')}
          isOn={favourites.isOn}
          onPress={() => viewerActions.favourite(hash, !favourites.isOn)}
        />
        <Action
          icon={<Icon of={MessageCircle} size={22} />}
          name="评论"
          label={comments > 0 ? String(comments) : '评论'}
          onPress={() => showFilmComments(video)}
        />
        <DownloadAction video={video} />
      </div>
    </section>
  );
}
