/*
 * Shows one creator: a banner with name and counters that collapses above four tabs of their
 * works. The controller keeps the person, the reason for a failure and the number of dramas, and
 * this page only draws that state. While there is no failure the tabs stand, even before the
 * person is known, and the banner is simply empty until then. Pulling to refresh and the retry
 * button both go through the controller's `load`.
 */
import { Clapperboard, Heart, type LucideIcon, Search, Smartphone, UserRoundCheck, UsersRound } from 'lucide-react';
import { type CSSProperties, type ReactNode, useMemo, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { FormatUtils } from '@/core/utils/format_utils';
import type { User } from '@/domain/models/user';
import { CollapsingTabs } from '@/kit/collapsing/collapsing_tabs';
import { PictureBar } from '@/kit/collapsing/picture_bar';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { ErrorView } from '@/kit/widgets/status_view';
import { FollowButton } from '@/shared/people/follow_button';
import { UserIndexController } from './user_index_controller';
import styles from './user_index_page.module.css';
import { UserWorkListPage } from './work_list';

/** One creator and all that they have published. */
export function UserIndexPage({ args }: RouteProps<'/user'>) {
  const page = usePageController(() => new UserIndexController(args));
  const { user, failure, dramas } = useStore(page);
  // Passed from one widget to the other: the tabs set it when they are pinned or let go, and the
  // bar above reads it.
  const [gone, setGone] = useState(false);
  // The place in the array becomes the tab's id, which `UserWorkListPage` gets as `tab`, so the
  // order here must match what that page expects. The last label changes once the dramas have been
  // counted: undefined gives 短剧, a total of 12 gives 短剧 12, and 0 is shown as a number too.
  const tabs = useMemo(
    () =>
      ['长视频', '短视频', '动态', dramas === undefined ? '短剧' : `短剧 ${dramas}`].map((label, id) => ({
        label,
        id,
      })),
    [dramas],
  );
  // `load` clears the failure before it asks, so a retry brings the tabs back at once, and the
  // error view returns only if that attempt fails with nobody to show.
  return (
    <main className={styles.page} data-testid="user_page">
      <PictureBar
        title={user?.username}
        gone={gone}
        actions={
          <IconButton label="搜索" onClick={() => void navigator.push('/search')}>
            <Icon of={Search} />
          </IconButton>
        }
      />
      {failure === undefined ? (
        <CollapsingTabs
          at={page.at}
          tabs={tabs}
          underBar
          sheet
          onPinned={setGone}
          onRefresh={page.load}
          header={<Banner>{user && <Who user={user} />}</Banner>}
          panel={(tab) => <UserWorkListPage works={page.works} tab={tab} />}
        />
      ) : (
        <>
          <Banner />
          <ErrorView text={failure} retry={() => void page.load()} />
        </>
      )}
    </main>
  );
}

const Banner = ({ children }: { children?: ReactNode }) => (
  <div className={styles.banner}>
    <img src="/images/user/banner.jpg" alt="" />
    {children}
  </div>
);

function Who({ user }: { user: User }) {
  // The two counts of videos are printed as they are, while likes, follows and fans go through
  // `formatNum`. Only follows and fans lead anywhere, and they pass the whole `user` on, so the
  // next page has the name and counters without asking again.
  const { long_video_count, short_video_count, like_count, follow, fans, is_follow } = user.ext_info;
  return (
    <section className={styles.who} data-theme="dark" aria-label={user.username}>
      <header>
        <h2>{user.username}</h2>
        <FollowButton filled withIcon userId={user.id} followed={is_follow} />
      </header>
      <ul>
        <Counter icon={Clapperboard} caption="长视频" value={long_video_count} />
        <Counter icon={Smartphone} caption="短视频" value={short_video_count} />
        <Counter icon={Heart} caption="获赞" value={FormatUtils.formatNum(like_count)} />
        <Counter
          icon={UserRoundCheck}
          caption="关注"
          value={FormatUtils.formatNum(follow)}
          onPress={() => void navigator.push('/user/follow', { user })}
        />
        <Counter
          icon={UsersRound}
          caption="粉丝"
          value={FormatUtils.formatNum(fans)}
          onPress={() => void navigator.push('/user/fans', { user })}
        />
      </ul>
    </section>
  );
}

interface CounterProps {
  icon: LucideIcon;
  caption: string;
  value: string | number;
  /**
   * Without it the counter is plain text and not a button.
   */
  onPress?: () => void;
}

function Counter({ icon, caption, value, onPress }: CounterProps) {
  // Gives the stylesheet the number of characters, so that it can react to long values: 1234 gives
  // 4. `String` is needed because a value may be a number, which has no length.
  const content = (
    <>
      <b style={{ '--length': String(value).length } as CSSProperties}>{value}</b>
      <span>
        <Icon of={icon} size={12} />
        {caption}
      </span>
    </>
  );
  return (
    <li>
      {onPress ? (
        <button type="button" onClick={onPress}>
          {content}
        </button>
      ) : (
        content
      )}
    </li>
  );
}
