/*
 * Shows the comments of a video in a sheet, with counts above and a button below that opens the
 * field for writing. One `CommentController` serves the whole view: the list draws its pages and
 * review marks, and the button hands its writer to the composer sheet. The header reads the
 * comment count from the shared store instead, so it follows what the controller reports there
 * while pages load or a comment is taken.
 */
import { Heart, MessageCircle, PenLine, Smile, X } from 'lucide-react';
import { useCallback, useEffect, useRef } from 'react';
import { useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { type Mark, useLikes } from '@/core/state/viewer_marks';
import { FormatUtils } from '@/core/utils/format_utils';
import type { Comment } from '@/domain/models/community';
import type { VideoModel } from '@/domain/models/video';
import { EmojiText } from '@/kit/emoji/emoji_text';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { NameLine, Words } from '@/kit/widgets/rows';
import { EmptyView } from '@/kit/widgets/status_view';
import { RowSoon } from '../cards/skeleton';
import { openPerson } from '../people/open_person';
import { UserAvatar } from '../people/user_avatar';
import { CommentController } from './comment_controller';
import { useCommentCount } from './comment_counts';
import styles from './comment_modal.module.css';
import type { CommentModalDataSource } from './comment_source';
import { showCommentBottomSheet } from './composer';

export interface CommentModalProps {
  video: VideoModel;
  /** The viewer's membership does not allow comments. */
  onVipRequired?: () => void;
  dataSource?: CommentModalDataSource;
}

/** The comments under a video; it stands in a sheet of its caller's, which its button closes. */
export function CommentModal({ video, onVipRequired, dataSource }: CommentModalProps) {
  // Without a `dataSource` the controller's default parameter steps in and loads the video's own
  // comments.
  const controller = useOwned(() => new CommentController(video, dataSource, onVipRequired));
  const { writer } = controller;
  return (
    <div className={styles.modal}>
      <Header video={video} liked={controller.source.liked} />
      <List controller={controller} />
      <button
        type="button"
        className={styles.composer}
        data-testid="comment_modal_composer"
        onClick={() => writer.mayWrite() && showCommentBottomSheet(writer)}
      >
        <Icon of={PenLine} size={16} />
        写评论...
        <Icon of={Smile} />
      </button>
    </div>
  );
}

/**
 * `liked` comes from the controller's source, so the likes shown belong to whatever mark that
 * source names. A count of zero is left out altogether.
 */
function Header({ video, liked }: { video: VideoModel; liked: Mark }) {
  const entry = useEntry();
  // This can be more than the record says, and it doesn't drop when a refreshed list holds fewer
  // comments than were seen before.
  const comments = useCommentCount(video);
  const { count: likes } = useLikes(liked, video.ext_info);
  return (
    <header className={styles.header}>
      <IconButton label="关闭评论" data-testid="comment_modal_close" onClick={() => entry.close()}>
        <Icon of={X} size={22} />
      </IconButton>
      <h3>评论</h3>
      {comments > 0 && <span className={styles.count}>{FormatUtils.formatNum(comments)}</span>}
      {likes > 0 && (
        <span className={styles.likes}>
          <Icon of={Heart} size={16} filled />
          {FormatUtils.formatNum(likes)}
        </span>
      )}
    </header>
  );
}

function List({ controller }: { controller: CommentController }) {
  const { list, reviewingIds } = controller;
  const handle = useRef<RefreshListHandle>(null);
  // A comment that was just written stands on top.
  const refreshes = useStore(list, () => list.refreshes);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the list goes up with each start-over.
  useEffect(() => {
    // The effect also runs after the first render. The handle is there by then because
    // `PagedListView` is rendered without a condition; showing it only sometimes would break the
    // `!`.
    handle.current!.element.scrollTop = 0;
  }, [refreshes]);
  // `reviewingIds` is one `Set` that the controller changes in place, so `row` keeps its identity
  // across loads. A row looks its mark up when it is drawn; a change in the set alone redraws
  // nothing.
  const row = useCallback(
    (comment: Comment) => <CommentItem comment={comment} isReviewing={reviewingIds.has(comment.id)} />,
    [reviewingIds],
  );
  return (
    <div className={styles.list} data-testid="comment_modal_list">
      <PagedListView
        ref={handle}
        list={list}
        row={row}
        trigger={20}
        ahead={0.2}
        estimate={62}
        rowsClassName={styles.comments}
        rowSoon={
          <div className={styles.comment}>
            <RowSoon look="comment" />
          </div>
        }
        empty={
          <EmptyView
            text="暂无评论"
            note={
              <>
                <Icon of={MessageCircle} size={14} />
                快来发表第一条评论吧
              </>
            }
          />
        }
      />
    </div>
  );
}

/**
 * An author id of 0 or less has no page to open, so the avatar stands there without a button. The
 * time is divided by 1000 and rounded before it is formatted: 1499 gives 1 and 1500 gives 2.
 */
function CommentItem({ comment, isReviewing }: { comment: Comment; isReviewing: boolean }) {
  const { user_id: id, display_name: name, add_time: time, content } = comment;
  const avatar = <UserAvatar id={id} size={38} />;
  return (
    <article className={styles.comment}>
      {id > 0 ? (
        <button type="button" aria-label={`${name}的主页`} onClick={() => openPerson({ user_id: id })}>
          {avatar}
        </button>
      ) : (
        avatar
      )}
      <div>
        <NameLine className={styles.by}>
          <Words>{name}</Words>
          {comment.is_virtual && <i>系统</i>}
          <time>{FormatUtils.formatTime(Math.round(time / 1000))}</time>
        </NameLine>
        <p className={styles.words}>
          <EmojiText>{content}</EmojiText>
        </p>
        {isReviewing && <small className={styles.reviewing}>审核中</small>}
      </div>
    </article>
  );
}
