import { useCallback, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { usePageController } from '@/core/state/base_page_controller';
import { hotBoard } from '@/data/repositories/thread_list_repository';
import type { CommunityCategory } from '@/domain/models/community';
import { isNovelCategory } from '@/domain/models/novel';
import { FadeInWidget } from '@/kit/animation/entrance';
import { SearchLink } from '@/kit/forms/search_bar';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { ActivityFeed } from '../feed/activity_feed';
import { DiscoverFeed } from '../feed/discover_feed';
import { ThreadHotListPage } from '../feed/thread_hot_list_page';
import { NovelHall } from '../novel/novel_hall';
import { ThreadListPage } from '../thread_list/thread_list_page';
import styles from './bbs_page.module.css';
import { activityFeed, CommunityPageController, discoverFeed } from './community_page_controller';
import { CommunityAnnouncementBanner, CommunityTopAd } from './notices';
import { CommunityPublishButton } from './publish_button';
import { useRollingHeader } from './use_rolling_header';

const idOf = ({ id }: CommunityCategory) => id;

function pageOf(tab: CommunityCategory, { lookAround }: CommunityPageController) {
  if (tab.id === hotBoard) return <ThreadHotListPage />;
  if (tab.id === activityFeed) return <ActivityFeed />;
  if (tab.id === discoverFeed) return <DiscoverFeed />;
  if (isNovelCategory(tab)) return <NovelHall board={tab.id} />;
  return <ThreadListPage category={tab} onLookAround={lookAround} />;
}

/** The tab 社区: the boards side by side under one search field. */
export function BBsPage() {
  const controller = usePageController(() => new CommunityPageController());
  const { tabs, position } = controller;
  const [page, header, rolling] = [
    useRef<HTMLDivElement>(null),
    useRef<HTMLElement>(null),
    useRef<HTMLDivElement>(null),
  ];
  useRollingHeader({ page, header, rolling }, position);
  const panel = useCallback(
    (tab: CommunityCategory) => <div className={styles.panel}>{pageOf(tab, controller)}</div>,
    [controller],
  );
  return (
    <div ref={page} className={styles.page}>
      {/* After what stands above them. */}
      <FadeInWidget delay={250} duration={200} className={styles.lists}>
        <TabPanels at={position} items={tabs} keyOf={idOf} panel={panel} />
      </FadeInWidget>
      <header ref={header} className={styles.top}>
        <div ref={rolling} className={styles.rolling}>
          <FadeInWidget>
            <CommunityAnnouncementBanner />
          </FadeInWidget>
          <FadeInWidget delay={100}>
            <CommunityTopAd />
          </FadeInWidget>
        </div>
        <FadeInWidget delay={150} className={styles.find}>
          <SearchLink
            hint="搜索社区动态、作品或标签"
            action="搜索"
            className={styles.search}
            onPress={() => void navigator.push('/community/search')}
          />
        </FadeInWidget>
        <FadeInWidget delay={200}>
          <TabBar at={position} tabs={tabs.map(({ id, name }) => ({ id, label: name }))} />
        </FadeInWidget>
      </header>
      <CommunityPublishButton className={styles.publish} />
    </div>
  );
}
