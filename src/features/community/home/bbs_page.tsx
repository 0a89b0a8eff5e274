/*
 * Puts the community page together: the tab panels and a header with notices, search field and tab
 * bar. The controller's position is the state they share: the panels, the tab bar and the rolling
 * header are given the same object and so stay in step. Each tab brings its own page function,
 * which is called with the tab and the controller's lookAround.
 */
import { useCallback, useRef } from 'react';
import { navigator } from '@/core/router/navigator';
import { usePageController } from '@/core/state/base_page_controller';
import { FadeInWidget } from '@/kit/animation/entrance';
import { SearchLink } from '@/kit/forms/search_bar';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import styles from './bbs_page.module.css';
import { CommunityPageController } from './community_page_controller';
import type { CommunityTab } from './community_tabs';
import { CommunityAnnouncementBanner, CommunityTopAd } from './notices';
import { CommunityPublishButton } from './publish_button';
import { useRollingHeader } from './use_rolling_header';

const idOf = ({ id }: CommunityTab) => id;

/** The tab 社区: the boards side by side under one search field. */
export function BBsPage() {
  const controller = usePageController(() => new CommunityPageController());
  const { tabs, position } = controller;
  const [page, header, rolling] = [
    useRef<HTMLDivElement>(null),
    useRef<HTMLElement>(null),
    useRef<HTMLDivElement>(null),
  ];
  // The object literal is new on each render, but the hook's effect depends on the refs inside it.
  // Those keep their identity, so the listeners are not set up again.
  useRollingHeader({ page, header, rolling }, position);
  // lookAround is an arrow function held in a field, so it can be handed over without its
  // controller.
  const panel = useCallback(
    (tab: CommunityTab) => <div className={styles.panel}>{tab.page(tab, controller.lookAround)}</div>,
    [controller],
  );
  // The order of the children matters: useRollingHeader writes --under on the element right before
  // the header, so the wrapper of the lists has to stay directly in front of it.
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
