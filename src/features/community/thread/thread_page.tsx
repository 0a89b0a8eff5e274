/*
 * Shows one post with its comments and the bar to write, reward and share. The page's controller
 * loads the thread and holds the comment list; the page chooses between the novel reader, a
 * placeholder, an error and the reading view. Within the reading view, a sent comment or reward
 * renews the comments, and a comment also loads the post again. Counts come from shared hooks, so
 * the card and the heading agree.
 */
import { Search } from 'lucide-react';
import { useCallback, useEffect, useRef, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { wait } from '@/core/utils/wait';
import { type Comment, Thread } from '@/domain/models/community';
import { aMoment } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Arrival } from '@/kit/widgets/arrival';
import { BackButton } from '@/kit/widgets/back_button';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { RowSoon } from '@/shared/cards/skeleton';
import { useCommentCount } from '@/shared/comments/comment_counts';
import { NovelDetailPage, NovelOnItsWay } from '@/shared/novels/novel_detail_page';
import { commentsOn } from '@/shared/threads/comment_on_post';
import { GiftDialog } from '@/shared/threads/gift_dialog';
import { rewardCounts } from '@/shared/threads/reward_counts';
import { CommunityPublishButton } from '../home/publish_button';
import { CommentAnnouncementMarquee } from './comment_announcement_marquee';
import { CommentItem } from './comment_item';
import { ThreadBottomBar } from './thread_bottom_bar';
import { ThreadCard, ThreadCardSoon } from './thread_card';
import styles from './thread_page.module.css';
import { ThreadPageController } from './thread_page_controller';

/** One post to read and to talk about. Novels have a reader of their own. */
export function ThreadPage({ args }: RouteProps<'/thread'>) {
  const controller = usePageController(() => new ThreadPageController(args));
  const { thread, failure } = useStore(controller);
  // Whether it is a novel shows once the thread is there; the loaded post is handed on to the
  // reader along with the wish to go to the comments.
  if (thread && Thread.isNovel(thread))
    return <NovelDetailPage args={{ post: thread.post, gotocomment: args?.gotocomment === true }} />;
  // Where a novel is expected, its own placeholder stands from the start, instead of that of a
  // post which would then be replaced. A failure goes on to the error view below.
  if (!thread && controller.awaitsNovel && failure === undefined) return <NovelOnItsWay />;
  // A failure counts only while there is no thread: when loading again fails with the post still
  // at hand, the post stays on the screen.
  const hasFailed = !thread && failure !== undefined;
  return (
    <main className={styles.page} data-testid="thread_page">
      <header className={styles.bar}>
        <BackButton />
        <h1>{ServerConfig.appName}</h1>
        <IconButton label="搜索社区" onClick={() => void navigator.push('/community/search')}>
          <Icon of={Search} size={24} />
        </IconButton>
      </header>
      {hasFailed ? (
        <ErrorView text={failure} retry={controller.canLoad ? () => void controller.load() : undefined} />
      ) : (
        <Arrival fills isComing={!thread} soon={<ThreadCardSoon />}>
          {() => <Reading thread={thread!} controller={controller} goesToComments={args?.gotocomment === true} />}
        </Arrival>
      )}
    </main>
  );
}

interface ReadingProps {
  thread: Thread;
  controller: ThreadPageController;
  goesToComments: boolean;
}

/**
 * Stands outside the component, so the list gets the same function at each drawing.
 */
const commentRow = (comment: Comment) => <CommentItem comment={comment} />;

function Reading({ thread, controller, goesToComments }: ReadingProps) {
  const { comments } = controller;
  const talk = useRef<HTMLElement>(null);
  // Must stay the same function: the effect below depends on it, and a new one at each drawing
  // would scroll the reader back to the comments again and again.
  const goToComments = useCallback(() => talk.current?.scrollIntoView({ behavior: 'smooth' }), []);
  // One number for the card's button and the heading of the comments.
  const said = useCommentCount(thread);
  // Made once in the initializer and kept, so later drawings use the same comment action. After
  // sending, the scroll waits for the renewed comments, but no longer than aMoment.
  const [comment] = useState(() =>
    commentsOn(thread, () => {
      // The service knows whether it is out already. What came during the glide would make it jump.
      void Promise.race([comments.renew(), wait(aMoment)]).then(goToComments);
      // Runs beside the renewal; the scroll does not wait for the post.
      void controller.load();
    }),
  );
  useEffect(() => {
    // Reached when the route asks for the comments; the effect runs after mounting, when the ref
    // of their section can be set.
    if (goesToComments) goToComments();
  }, [goesToComments, goToComments]);

  // Shared by the card and the bar, so both open the same dialog and have the same follow-up.
  const reward = () =>
    GiftDialog.show(thread, () => {
      // Counted here right away, without loading the post again as a comment does.
      rewardCounts.add(thread);
      // Rewards stand among the comments with their sum, so the list is fetched anew to show this
      // one.
      void comments.renew();
    });
  return (
    <>
      <PagedListView
        list={comments}
        pulls={false}
        estimate={97}
        rowSoon={
          <div className={styles.soon}>
            <RowSoon look="comment" />
          </div>
        }
        rowsClassName={styles.comments}
        className={styles.list}
        header={
          <>
            <ThreadCard thread={thread} said={said} onComment={goToComments} onReward={reward} />
            <section ref={talk} className={styles.talk}>
              <h2>全部评论 ({said})</h2>
              <CommentAnnouncementMarquee />
            </section>
          </>
        }
        empty={<EmptyView text="还没有评论" note="快来发表你的看法吧~" />}
        footerOptions={{ noMoreText: '' }}
        row={commentRow}
      />
      <Later>
        <CommunityPublishButton className={styles.publish} />
        <ThreadBottomBar thread={thread} onComment={comment} onReward={reward} />
      </Later>
    </>
  );
}
