/*
 * Draws one message as a card: who sent it, what kind it is, when it came and what it is about.
 * The kind, looked up from the message's type, decides nearly everything: the chip, whether words
 * are quoted, and whether a video, a post or a person is opened. A button without content of its
 * own carries the tap for the card, apart from the sender's button. A video or post with an empty
 * hash counts as gone; it gets a notice and can't be opened.
 */
import { Bell, Heart } from 'lucide-react';
import type { ReactNode } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import { navigator } from '@/core/router/navigator';
import { FormatUtils } from '@/core/utils/format_utils';
import { Thread } from '@/domain/models/community';
import { type Message, MessageType } from '@/domain/models/message';
import { isShort, type VideoModel } from '@/domain/models/video';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { Icon } from '@/kit/widgets/icon';
import { StateChip } from '@/kit/widgets/marks';
import { PlayMark } from '@/kit/widgets/own_icons';
import { Card } from '@/kit/widgets/rows';
import { CommunityAvatar } from '@/shared/people/community_avatar';
import { openPerson } from '@/shared/people/open_person';
import { filmCover, hasFilm, mediaWords, picturePath, picturesOf } from '@/shared/threads/thread_media';
import styles from './message_card.module.css';
import { kindOf } from './message_kinds';

/** Of a post's text, in characters. */
const longest = 100;

/** Goes to what the message is about. */
function openMessage(message: Message): void {
  const { user, post, video } = message.ext_info;
  // The kinds that quote a comment are the ones that should land on it, so the same flag goes
  // along as gotocomment and is undefined for a like.
  const { about, quotes: gotocomment } = kindOf(message);
  if (about === 'person') openPerson({ user_id: user.id });
  // The hash is checked again here, so that no player is opened without a video even if the
  // function is called from elsewhere.
  if (about === 'video' && video.hash !== '') {
    const page = isShort(video) ? '/shortvideo_player' : '/longvideo_player';
    void navigator.push(page, { video_hash: video.hash });
  }
  if (about === 'post' && post.hash !== '') {
    // A message has a part of the post only, but knows a novel.
    const thread = Thread.isNovel(post) ? { thread: post } : undefined;
    // Spreading undefined adds no key, so an ordinary post is pushed with its hash and the comment
    // flag, and a novel with its thread as well.
    void navigator.push('/thread', { thread_hash: post.hash, gotocomment, ...thread });
  }
}

export function MessageCard({ message }: { message: Message }) {
  const { type, add_time, ext_info } = message;
  const { user, post, video } = ext_info;
  // An unknown type still gets a kind, with an empty text and no subject: the chip is left out and
  // the card doesn't open.
  const { text, look, icon, about, quotes } = kindOf(message);
  const isSystem = type === MessageType.system;
  // A person has no such check, so a follow can be opened in any case.
  const isGone = (about === 'video' && video.hash === '') || (about === 'post' && post.hash === '');
  // System and unknown messages have no subject and therefore no opening button.
  const opens = about !== undefined && !isGone;
  return (
    <Card className={styles.card}>
      {opens && (
        <button
          type="button"
          className={styles.open}
          aria-label={`${user.username}${text}`}
          onClick={() => openMessage(message)}
        />
      )}
      {isSystem ? (
        <span className={styles.bell}>
          <Icon of={Bell} size={22} filled />
        </span>
      ) : (
        <button
          type="button"
          className={styles.person}
          aria-label={`${user.username}的主页`}
          onClick={() => openPerson({ user_id: user.id })}
        >
          <CommunityAvatar userId={user.id} size={44} />
        </button>
      )}
      <div className={styles.words}>
        <h2>
          {!isSystem && <b>{user.username}</b>}
          {text && (
            <StateChip look={look} icon={icon} filled={icon === Heart}>
              {text}
            </StateChip>
          )}
        </h2>
        <time>{FormatUtils.formatTime(Math.round(add_time / 1000))}</time>
        {quotes && (
          <p className={styles.said}>
            <EmojiText size={18}>{message.message}</EmojiText>
          </p>
        )}
        {isSystem && <p className={styles.said}>{message.message}</p>}
        {isGone && <About picture="">{about === 'video' ? '该视频不存在或已下架' : '帖子不存在或已删除'}</About>}
        {about === 'video' && !isGone && <AboutVideo video={video} />}
        {about === 'post' && !isGone && <AboutPost post={post} />}
      </div>
    </Card>
  );
}

interface AboutProps {
  picture: string;
  film?: boolean;
  gif?: boolean;
  children: ReactNode;
}

/**
 * An empty picture drops the whole thumbnail, film and GIF marks included, and leaves the words
 * alone; the notice for something gone relies on that.
 */
const About = ({ picture, film, gif, children }: AboutProps) => (
  <div className={styles.about}>
    {picture !== '' && (
      <span className={`${styles.thumb} ${film ? styles.film : ''}`}>
        <KxCachedImage path={picture} />
        {film && (
          <i>
            <Icon of={PlayMark} size={10} />
          </i>
        )}
        {gif && <small>GIF</small>}
      </span>
    )}
    <p>{children}</p>
  </div>
);

const AboutVideo = ({ video }: { video: VideoModel }) => (
  <About film picture={coverPath(video.image, 3)}>
    {video.title}
  </About>
);

/**
 * Picks one thumbnail and one line of text for a post.
 */
function AboutPost({ post }: { post: Thread }) {
  const [first] = picturesOf(post);
  // A picture goes before a film: a post with both shows its first picture without the play mark.
  // With neither, the cover path is still asked of filmCover.
  const isFilm = !first && hasFilm(post);
  // Shortened with a limit of 100. If nothing is left, as in a post of pictures alone, words about
  // its media take the place of the text.
  const content = FormatUtils.previewOf(post.content, longest);
  return (
    <About picture={first ? picturePath(first, '_2.f1d') : filmCover(post)} film={isFilm} gif={first?.format === 'gif'}>
      {content === '' ? mediaWords(post) : <EmojiText size={16}>{content}</EmojiText>}
    </About>
  );
}
