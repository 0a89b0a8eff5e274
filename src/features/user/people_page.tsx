/*
 * Shows who follows somebody or whom they follow, with one page for both lists. A `Kind` holds
 * what differs, from the request to the texts and the look of a row, and the two exported pages
 * only choose one. The page loads rows through a paged list and puts a total above them, which
 * joins the person's own counter with the number of rows loaded so far. Without a user in the
 * route's arguments the list is the viewer's own, and a login is asked for.
 */
import { Clock, Heart, type LucideIcon, UsersRound } from 'lucide-react';
import { type ComponentProps, useEffect } from 'react';
import { navigator } from '@/core/router/navigator';
import type { PageProps } from '@/core/router/page';
import type { Routes } from '@/core/router/routes';
import { UserAPI } from '@/core/services/api/api_user';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import type { ApiAnswer } from '@/domain/api_answer';
import { User } from '@/domain/models/user';
import { answerPage } from '@/kit/paged/answer_page';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Soon } from '@/kit/widgets/skeleton';
import { EmptyView } from '@/kit/widgets/status_view';
import { CardFrame, ownTap } from '@/shared/cards/card_frame';
import { RowSoon } from '@/shared/cards/skeleton';
import { FollowButton } from '@/shared/people/follow_button';
import { openPerson } from '@/shared/people/open_person';
import { UserAvatar } from '@/shared/people/user_avatar';
import styles from './people_page.module.css';

/** In what the two lists of people around somebody differ. */
interface Kind {
  /**
   * `lastId` is 0 for the first page and otherwise the cursor from the page before. `userId` is
   * undefined for the viewer's own list.
   */
  ask: (lastId: number, userId: number | undefined) => Promise<ApiAnswer<Record<string, unknown>>>;
  /** Under which the rows stand in the answer. */
  name: string;
  /** Of one's own list, and of somebody else's. */
  titles: readonly [string, string];
  failure: string;
  icon: LucideIcon;
  total: string;
  /** The person's counter, which also knows those whom the service does not list. */
  counter: 'fans' | 'follow';
  empty: ComponentProps<typeof EmptyView>;
  /** Of a row, in design units. */
  height: number;
  row: (user: User) => React.ReactNode;
}

const fans: Kind = {
  ask: UserAPI.getFans,
  name: 'fans',
  titles: ['我的粉丝', 'TA的粉丝'],
  failure: '粉丝列表加载失败',
  icon: UsersRound,
  total: '粉丝总数',
  counter: 'fans',
  empty: { text: '还没有粉丝', note: '发布优质内容，吸引更多人关注你' },
  height: 76,
  // `isFan` brings the larger avatar, 56 against 48, and the line of tags. The height of 76 above
  // is the estimate for this taller row, so the two should change together.
  row: (user) => <Person user={user} isFan />,
};

const follows: Kind = {
  // This request takes the name of the list as its first argument, so it needs a wrapper to fit
  // the shape of `ask`.
  ask: (lastId, userId) => UserAPI.getFollow('follow', lastId, userId),
  name: 'follow',
  titles: ['我关注的', 'TA关注的'],
  failure: '关注列表加载失败',
  icon: Heart,
  total: '关注总数',
  counter: 'follow',
  empty: {
    text: '还没有关注任何人',
    note: '去发现更多有趣的创作者吧',
    action: { text: '去发现', run: () => void navigator.back() },
  },
  height: 68,
  row: (user) => <Person user={user} />,
};

export const UserFansPage = ({ args }: PageProps<Routes['/user/fans']>) => <PeoplePage kind={fans} user={args?.user} />;

export const UserFollowPage = ({ args }: PageProps<Routes['/user/follow']>) => (
  <PeoplePage kind={follows} user={args?.user} />
);

/** The people around somebody; around the viewer without a `user`. */
function PeoplePage({ kind, user }: { kind: Kind; user: User | undefined }) {
  const people = useOwned(
    () =>
      new PagedList<User>({
        key: ({ id }) => id,
        shows: ['follows'],
        async load(cursor = 0) {
          // Only the first page of the viewer's own list also refreshes the account. Later pages
          // would repeat the request for nothing, and for somebody else the counter comes from the
          // `user` that was passed in.
          const isOwn = !user && cursor === 0;
          // Both requests run side by side, but the page waits for both, so the rows do not appear
          // above an old total. `Promise.all` lets a plain `false` through when there is nothing
          // to refresh; a rejected refresh would fail the page along with it.
          const [answer] = await Promise.all([
            kind.ask(cursor, user?.id),
            // The total above the rows is the account's.
            isOwn && UserSessionService.refreshUserInfo(),
          ]);
          return answerPage(answer, kind.name, User.fromJson, kind.failure);
        },
      }),
  );
  useEffect(() => {
    // Only the viewer's own list depends on an account; the lists of others do not ask for a login
    // here.
    if (!user) UserSessionService.checkLogin();
  }, [user]);
  return (
    <Scaffold title={kind.titles[user ? 1 : 0]} scrolls={false}>
      <PagedListView
        list={people}
        estimate={kind.height}
        ahead={0.5}
        rowsClassName={styles.rows}
        summary={<Total kind={kind} people={people} user={user} />}
        summarySoon={
          <Soon>
            <TotalCard kind={kind} count="" />
          </Soon>
        }
        rowSoon={<RowSoon look="person" />}
        empty={<EmptyView {...kind.empty} />}
        row={kind.row}
      />
    </Scaffold>
  );
}

function Total({ kind, people, user }: { kind: Kind; people: PagedList<User>; user: User | undefined }) {
  const { count, ended } = useStore(people, ({ items, ended }) => ({ count: items.length, ended }));
  const viewer = useStore(BlocObj.user, (state) => state.user);
  // The person from the route goes before the viewer. If neither is there, the counter is 0 and
  // the number of loaded rows decides.
  const counted = (user ?? viewer)?.ext_info[kind.counter] ?? 0;
  // Stands after the hooks, which must run on every render. An empty list shows no total, even if
  // the counter is above 0.
  if (count === 0) return null;
  // With a counter of 5 and 20 rows loaded, the total says 20 and is marked as loaded so far,
  // since more may follow. Once the list has ended, 20 is the full number and the note goes. With
  // a counter of 100 and 20 rows it says 100 without a note.
  const note = !ended && counted < count ? '（已加载）' : '';
  return <TotalCard kind={kind} note={note} count={FormatUtils.formatNum(Math.max(counted, count))} />;
}

const TotalCard = ({ kind, note, count }: { kind: Kind; note?: string; count: string }) => (
  <section className={styles.total}>
    <span>
      <Icon of={kind.icon} size={22} />
    </span>
    <p>
      {kind.total}
      {note}
      <b>{count || '—'}</b>
    </p>
  </section>
);

function Person({ user, isFan = false }: { user: User; isFan?: boolean }) {
  // A `last_update_time` of 0 counts as not known, and the clock is then left out of a fan's row.
  const { id, username, last_update_time, ext_info } = user;
  const count = `${FormatUtils.formatNum(ext_info.fans)}粉丝`;
  return (
    <CardFrame label={username} className={styles.person} onPress={() => openPerson({ user })}>
      <UserAvatar size={isFan ? 56 : 48} id={id} />
      <div>
        <b>{username}</b>
        {isFan ? (
          <p className={styles.tags}>
            <span>
              <Icon of={UsersRound} size={12} />
              {count}
            </span>
            {last_update_time > 0 && (
              <span>
                <Icon of={Clock} size={12} />
                {FormatUtils.formatTime(last_update_time)}
              </span>
            )}
          </p>
        ) : (
          <p>{count}</p>
        )}
      </div>
      <FollowButton filled userId={id} followed={ext_info.is_follow} className={`${styles.follow} ${ownTap}`} />
    </CardFrame>
  );
}
