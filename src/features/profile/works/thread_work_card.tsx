/*
 * Turns one of the user's threads into a work card with its review state, text, picture and
 * figures. The verify value steers the card: it picks the state, and only a published thread shows
 * its counts or can be opened. Threads without text fall back on words about their media.
 */
import { CircleCheck, CircleX, Clock, Heart, Images, MessageCircle, SquarePlay } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { FormatUtils } from '@/core/utils/format_utils';
import { Thread } from '@/domain/models/community';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import { PlayMark } from '@/kit/widgets/own_icons';
import { useCommentCount } from '@/shared/comments/comment_counts';
import { openThread } from '@/shared/threads/open_thread';
import { filmCover, hasFilm, mediaWords, picturePath, picturesOf } from '@/shared/threads/thread_media';
import styles from './thread_work_card.module.css';
import { WorkCard, type WorkState } from './work_card';

const longest = 200;
const published = 1;
/**
 * Looked up by verify. A value that is not listed, such as 2, misses the table and is shown as
 * refused.
 */
const states: Readonly<Record<number, WorkState>> = {
  [published]: { text: '已发布', look: 'good', icon: CircleCheck },
  0: { text: '审核中', look: 'wait', icon: Clock },
};
const refused: WorkState = { text: '未通过审核', look: 'bad', icon: CircleX };

function open(thread: Thread): void {
  const { id, hash } = thread;
  // Novels have their own way of opening. Other threads go by ID when it is positive and by hash
  // otherwise: an ID of 0 with the hash ab opens with thread_hash ab.
  if (Thread.isNovel(thread)) openThread(thread);
  else void navigator.push('/thread', id > 0 ? { post_id: id } : { thread_hash: hash });
}

export function ThreadWorkCard({ thread }: { thread: Thread }) {
  const { content, verify, add_time, media_list, ext_info: info } = thread;
  // Line breaks are removed before the cut, so they use up none of the 200. An empty result
  // switches the title to a plain word and the body to mediaWords.
  const text = FormatUtils.previewOf(content.replaceAll('\n', ''), longest);
  const isOut = verify === published;
  // A hook, so it is called for unpublished threads too, although their count is not shown.
  const comments = useCommentCount(thread);
  return (
    <WorkCard
      title={text || '动态'}
      state={states[verify] ?? refused}
      time={add_time}
      onPress={isOut && Thread.status(thread) === 0 ? () => open(thread) : undefined}
      picture={media_list.length > 0 && <Picture thread={thread} />}
      words={
        <p className={text ? styles.text : styles.count}>
          {text ? <EmojiText size={18}>{text}</EmojiText> : mediaWords(thread)}
        </p>
      }
      figures={
        isOut
          ? [
              { icon: MessageCircle, count: comments, label: '评论' },
              { icon: Heart, count: info.like_count, label: '点赞' },
            ]
          : undefined
      }
    />
  );
}

function Picture({ thread }: { thread: Thread }) {
  // Undefined when the thread has media but no picture; the film's cover then stands in and gets a
  // play mark.
  const [first] = picturesOf(thread);
  // Counts pictures and films together, and the number appears from two upwards.
  const count = thread.media_list.length;
  return (
    <span className={styles.picture}>
      <KxCachedImage path={first ? picturePath(first, '_2.f1d') : filmCover(thread)} radius={8} fadeIn={200} />
      {!first && (
        <i>
          <Icon of={PlayMark} size={12} />
        </i>
      )}
      {count > 1 && (
        <small>
          <Icon of={hasFilm(thread) ? SquarePlay : Images} size={10} />
          {count}
        </small>
      )}
    </span>
  );
}
