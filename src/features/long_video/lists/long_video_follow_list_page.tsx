/*
 * Shows the feed of followed creators to a viewer who is logged in, and an invitation to log in to
 * anyone else. The controller is created inside the feed, so nothing is requested for a guest. Its
 * creators then decide what stands there: a page of recommendations if the viewer follows nobody,
 * otherwise the paged list of playing videos with the creators above it. Placeholders of similar
 * shape stand in while either is loading.
 */
import { ChevronRight, Heart } from 'lucide-react';
import { useRef } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { RefreshChannelTabsEvent } from '@/core/foundation/events';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { User } from '@/domain/models/user';
import type { VideoModel } from '@/domain/models/video';
import { FadeInWidget } from '@/kit/animation/entrance';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { Strip } from '@/kit/sliding/strip';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView } from '@/kit/widgets/status_view';
import { RowSoon } from '@/shared/cards/skeleton';
import { openPerson } from '@/shared/people/open_person';
import { RecommendFollowPage } from '@/shared/people/recommend_follow';
import { UserAvatar } from '@/shared/people/user_avatar';
import { FollowListController } from './follow_list_controller';
import { ListPlayer } from './list_player';
import styles from './long_video_follow_list_page.module.css';

/**
 * Defined outside the component so that it stays the same function on each render. ListPlayer is
 * memoised, so a row with the same video object is not drawn again.
 */
const drawVideo = (video: VideoModel) => <ListPlayer video={video} />;

/** What the people that the viewer follows have published, each film playing where it stands. */
export function LongVideoFollowListPage() {
  // Selects only the login flag, so other changes to the user don't concern this page. Logging in
  // swaps the invitation for the feed, and logging out unmounts the feed.
  const isLogin = useStore(BlocObj.user, (state) => state.isLogin);
  return isLogin ? <FollowList /> : <Invitation />;
}

const Invitation = () => (
  <FadeInWidget duration={600} className={styles.invitation}>
    <span className={styles.badge}>
      <Icon of={Heart} size={30} />
    </span>
    <h2>关注喜欢的创作者</h2>
    <p>登录后查看关注动态</p>
    <Button onClick={() => void navigator.push('/login', { just_close_loginsuccess: true })}>立即登录</Button>
  </FadeInWidget>
);

function FollowList() {
  const controller = useOwned(() => new FollowListController());
  // Watches the creators alone; the videos have their own store, which goes to the list view as a
  // whole.
  const creators = useStore(controller, (state) => state.creators);
  const list = useRef<RefreshListHandle>(null);
  useRefreshOnTap(list);

  // Only a loaded, empty list leads to the recommendations. While the creators are undefined,
  // because they are still loading or could not be loaded, the comparison is false and the list
  // stays. After a follow, the restart asks for the first page again, which fetches the creators
  // too, and this page gives way once they arrive.
  if (creators?.length === 0) return <RecommendFollowPage onFollowed={() => controller.videos.restart()} />;
  // A pull also tells the channel tabs to refresh. The empty view calls `startOver` instead of a
  // plain restart, so the old creators disappear while the new ones are fetched.
  return (
    <PagedListView
      ref={list}
      list={controller.videos}
      row={drawVideo}
      onPull={() => Application.eventBus.fire(new RefreshChannelTabsEvent())}
      trigger={20}
      estimate={256}
      summary={creators && <Creators users={creators} />}
      summarySoon={<CreatorsSoon />}
      rowSoon={<FilmSoon />}
      empty={<EmptyView text="暂无更新" note="下拉刷新试试" onTap={() => controller.startOver()} />}
    />
  );
}

const FilmSoon = () => (
  <div className={styles.film}>
    <SkeletonLoader height={207.5} radius={14} />
    <RowSoon look="comment" />
  </div>
);

/**
 * Five circles, 60 wide with a radius of 30, hold the place of the avatars until the creators are
 * there.
 */
const CreatorsSoon = () => (
  <Skeleton className={styles.creators}>
    <SkeletonLoader width={64} height={22} />
    <div className={styles.soon}>
      {[0, 1, 2, 3, 4].map((at) => (
        <SkeletonLoader key={at} width={60} height={60} radius={30} />
      ))}
    </div>
  </Skeleton>
);

/**
 * Is given only creators that have been loaded. Each one opens that person's page, and the button
 * beside the heading leads to the full list.
 */
const Creators = ({ users }: { users: readonly User[] }) => (
  <section className={styles.creators}>
    <h2>
      我的关注
      <button type="button" onClick={() => void navigator.push('/user/follow')}>
        全部
        <Icon of={ChevronRight} size={14} />
      </button>
    </h2>
    <Strip>
      {users.map((user) => (
        <button key={user.id} type="button" className={styles.creator} onClick={() => openPerson({ user })}>
          <UserAvatar size="large" id={user.id} />
          <span>{user.username}</span>
        </button>
      ))}
    </Strip>
  </section>
);
