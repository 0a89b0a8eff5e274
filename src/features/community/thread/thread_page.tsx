import { Search } from 'lucide-react';
import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { type Comment, Thread } from '@/domain/models/community';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { BackButton } from '@/kit/widgets/back_button';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { NovelDetailPage, NovelOnItsWay } from '@/shared/novels/novel_detail_page';
import { commentsOn } from '@/shared/threads/comment_on_post';
import { GiftDialog } from '@/shared/threads/gift_dialog';
import { rewardCounts } from '@/shared/threads/reward_counts';
import { CommunityPublishButton } from '../home/publish_button';
import { CommentAnnouncementMarquee } from './comment_announcement_marquee';
import { CommentItem } from './comment_item';
import { ThreadBottomBar } from './thread_bottom_bar';
import { ThreadCard } from './thread_card';
import styles from './thread_page.module.css';
import { ThreadPageController } from './thread_page_controller';

/** One post to read and to talk about. Novels have a reader of their own. */
export function ThreadPage({ args }: RouteProps<'/thread'>) {
  const controller = usePageController(() => new ThreadPageController(args));
  const { thread, failure } = useStore(controller);
  if (thread && Thread.isNovel(thread))
    return <NovelDetailPage args={{ post: thread.post, gotocomment: args?.gotocomment === true }} />;
  if (thread) return <Reading thread={thread} controller={controller} goesToComments={args?.gotocomment === true} />;
  if (controller.awaitsNovel && failure === undefined) return <NovelOnItsWay />;
  return (
    <Frame>
      {failure === undefined ? (
        <Waiting />
      ) : (
        <ErrorView text={failure} retry={controller.canLoad ? () => void controller.load() : undefined} />
      )}
    </Frame>
  );
}

const Frame = ({ children }: { children: ReactNode }) => (
  <main className={styles.page} data-testid="thread_page">
    <header className={styles.bar}>
      <BackButton />
      <h1>{ServerConfig.appName}</h1>
      <IconButton label="搜索社区" onClick={() => void navigator.push('/community/search')}>
        <Icon of={Search} size={24} />
      </IconButton>
    </header>
    {children}
  </main>
);

const Waiting = () => (
  <Skeleton className={styles.waiting}>
    <div>
      <SkeletonLoader width={52} height={52} radius={26} />
      <p>
        <SkeletonLoader width={120} height={16} />
        <SkeletonLoader width={80} height={12} />
      </p>
    </div>
    <SkeletonLoader height={16} />
    <SkeletonLoader width={260} height={16} />
    <SkeletonLoader height={321} radius={14} />
  </Skeleton>
);

interface ReadingProps {
  thread: Thread;
  controller: ThreadPageController;
  goesToComments: boolean;
}

const commentRow = (comment: Comment) => <CommentItem comment={comment} />;

function Reading({ thread, controller, goesToComments }: ReadingProps) {
  const { comments } = controller;
  const talk = useRef<HTMLElement>(null);
  const goToComments = useCallback(() => talk.current?.scrollIntoView({ behavior: 'smooth' }), []);
  // Those that came since the post was fetched are counted too.
  const said = Math.max(
    thread.ext_info.comment_count,
    useStore(comments, ({ items }) => items.length),
  );
  const [comment] = useState(() => commentsOn(thread, goToComments));
  useEffect(() => {
    if (goesToComments) goToComments();
  }, [goesToComments, goToComments]);

  const reward = () =>
    GiftDialog.show(thread, () => {
      rewardCounts.add(thread);
      void comments.renew();
    });
  return (
    <Frame>
      <PagedListView
        list={comments}
        pulls={false}
        estimate={110}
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
    </Frame>
  );
}
