/*
 * Decides what stands in the place of a board: its list, a login notice on the follow board for a
 * signed-out viewer, or recommendations when nobody is followed yet. ThreadList owns a
 * ThreadListController, which loads the rows and publishes the followed users and the
 * advertisement seed. PagedListView draws those rows through draw, and pulling or looking around
 * goes back to the controller to drop its kept page.
 */
import { useCallback } from 'react';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { followBoard } from '@/data/repositories/thread_list_repository';
import { type CommunityCategory, Thread } from '@/domain/models/community';
import { parseNovel } from '@/domain/models/novel';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { EmptyView } from '@/kit/widgets/status_view';
import { PostSoon } from '@/shared/cards/skeleton';
import { RecommendFollowPage } from '@/shared/people/recommend_follow';
import { ThreadItem } from '@/shared/threads/thread_item';
import { NovelCard } from '../novel/novel_card';
import { WithAd } from '../widgets/with_ad';
import { FollowUserList, FollowUserListSoon } from './follow_user_list';
import { ThreadListController, type ThreadRow } from './thread_list_controller';
import styles from './thread_list_page.module.css';

interface ThreadListPageProps {
  category: CommunityCategory;
  /** Leads to where there is something to see. */
  onLookAround: () => void;
}

/** One board of the community, or what those write whom the viewer follows. */
export function ThreadListPage({ category, onLookAround }: ThreadListPageProps) {
  // Read before the first return, because hooks must run in the same order on each render. Boards
  // other than the follow board are shown without a login.
  const isLogin = useStore(BlocObj.user, (state) => state.isLogin);
  if (category.id !== followBoard) return <ThreadList board={category.id} onLookAround={onLookAround} />;
  if (!isLogin)
    return (
      <div className={styles.notice}>
        <EmptyView
          text="登录后更懂你，内容更有趣"
          action={{ text: '登录', run: () => void navigator.push('/login', { just_close_loginsuccess: true }) }}
        />
      </div>
    );
  return <ThreadList board={followBoard} onLookAround={onLookAround} />;
}

function ThreadList({ board, onLookAround }: { board: number; onLookAround: () => void }) {
  const controller = useOwned(() => new ThreadListController(board));
  const { followed, adSeed } = useStore(controller);
  const hasRows = useStore(controller.rows, ({ items }) => items.length > 0);
  // Changes only with adSeed, which the controller draws anew at each load of a first page. The
  // seed shifts the slots: index 2 with seed 40 gives slot 42. Only pinned novels become a
  // NovelCard; other novels are drawn like any thread.
  const draw = useCallback(
    ({ thread, isPinned }: ThreadRow, index: number) => (
      <WithAd index={index} seed={adSeed}>
        {isPinned && Thread.isNovel(thread) ? (
          <NovelCard
            novel={parseNovel(thread.post, true)}
            onPress={() => void navigator.push('/novel/detail', { hash: thread.hash })}
          />
        ) : (
          <ThreadItem compact thread={thread} />
        )}
      </WithAd>
    ),
    [adSeed],
  );

  const isFollowBoard = board === followBoard;
  // An empty array is a loaded answer, while undefined means still loading or failed, and then the
  // list stays. Without rows the list's own empty text is shown instead of the recommendations.
  if (isFollowBoard && followed?.length === 0 && hasRows)
    return (
      <div className={styles.notice}>
        <RecommendFollowPage onFollowed={() => controller.rows.restart()} />
      </div>
    );
  const lookAround = () => {
    // Forgets the kept page and loads again before leading away, so the empty result is not what
    // the viewer finds on returning.
    controller.reload();
    onLookAround();
  };
  // forget on a pull leaves no kept page for the next first load, which must then ask the
  // repository. Otherwise a page younger than its limit would come back unchanged.
  return (
    <PagedListView
      list={controller.rows}
      row={draw}
      onPull={controller.forget}
      trigger={20}
      estimate={430}
      className={styles.list}
      rowsClassName={styles.rows}
      summary={isFollowBoard && followed && followed.length > 0 && <FollowUserList users={followed} />}
      summarySoon={isFollowBoard && <FollowUserListSoon />}
      rowSoon={<PostSoon />}
      emptyText={isFollowBoard ? '暂无内容，去关注更多人吧' : '暂无内容，去别的地方看看吧'}
      emptyAction={{ text: '去看看', run: lookAround }}
    />
  );
}
