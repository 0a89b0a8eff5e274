/*
 * Puts the long video home page together from the header, tab bar, notices, panels and agent
 * button. `LongVideoPageController` holds the tabs and their position; the bar and the panels
 * receive the same position object, so both work on one shared state. `pageOf` chooses what a tab
 * shows, and the code of the other kinds of page is imported separately.
 */
import { useCallback, useEffect } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { followTab, hotTab } from '@/core/services/channel_tabs';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import type { LongVideoCategory } from '@/domain/models/video';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { PageCode, PageView } from '@/kit/widgets/page_view';
import { LongVideoChannelPage } from '../channel/long_video_channel_page';
import { LongVideoAgentButton } from './agent_button';
import { Header } from './header';
import { LongVideoCategoryTabBar } from './long_video_category_tab_bar';
import { LongVideoMarquee } from './long_video_marquee';
import styles from './long_video_page.module.css';
import { LongVideoPageController } from './long_video_page_controller';

// The page opens on a channel; what stands beside it comes when somebody goes there.
const hotList = new PageCode(() =>
  import('../lists/long_video_hot_list_page').then((code) => code.LongVideoHotListPage),
);
const followList = new PageCode(() =>
  import('../lists/long_video_follow_list_page').then((code) => code.LongVideoFollowListPage),
);
const videoList = new PageCode(() => import('../lists/video_list_page').then((code) => code.VideoListPage));

/** The swipe to a neighbour waits for no code. */
const fetchNeighbours = () => {
  // Nobody waits for these loads, so a failure is dropped here instead of becoming an unhandled
  // rejection.
  for (const code of [hotList, followList]) code.load().catch(() => {});
};
/**
 * Milliseconds from mounting until the neighbours' code is fetched.
 */
const neighboursAfter = 1_500;

/**
 * Panels are identified by id and not by place, because a refresh of the tabs can change their
 * order.
 */
const idOf = ({ id }: LongVideoCategory) => id;

/**
 * `openChannelTab` can be taken off the controller like this because it is an arrow function that
 * keeps its `this`.
 */
function pageOf(tab: LongVideoCategory, { openChannelTab }: LongVideoPageController) {
  // The two fixed ids are tested first, whatever `refChannelId` they carry. Of the rest, 0 or less
  // gets the plain video list and anything above 0 a channel page.
  if (tab.id === hotTab) return <PageView code={hotList} args={undefined} />;
  if (tab.id === followTab) return <PageView code={followList} args={undefined} />;
  if (tab.refChannelId <= 0) return <PageView code={videoList} args={tab} />;
  return <LongVideoChannelPage category={tab} onOpenChannel={openChannelTab} />;
}

/** The first tab of the home shell: channels side by side under one red header. */
export function LongVideoPage() {
  const controller = usePageController(() => new LongVideoPageController());
  const { tabs, position } = useStore(controller);
  useEffect(() => {
    const timer = setTimeout(fetchNeighbours, neighboursAfter);
    // Leaving before the time is up cancels the fetch.
    return () => clearTimeout(timer);
  }, []);
  // Depends on the controller alone, so new tabs or a new position do not make a new function.
  const panel = useCallback(
    (tab: LongVideoCategory) => <div className={styles.panel}>{pageOf(tab, controller)}</div>,
    [controller],
  );
  return (
    <div className={styles.page}>
      <header className={styles.top}>
        <Header />
        <div className={styles.tabs}>
          <LongVideoCategoryTabBar tabs={tabs} at={position} onTabTapped={controller.onTabTapped} />
        </div>
      </header>
      {!ServerConfig.verifyingMode && <LongVideoMarquee />}
      <TabPanels at={position} items={tabs} keyOf={idOf} panel={panel} />
      <LongVideoAgentButton />
    </div>
  );
}
