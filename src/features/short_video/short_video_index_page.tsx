/*
 * Lays out the short-video home: three panels under a header with upload, tabs and search. The
 * panels and the tab bar share the controller's `at`, so both follow one position. A tap on the
 * current tab goes to the controller, which fires the refresh event and answers it itself by
 * reloading the list in sight.
 */
import { Search, SquarePlus } from 'lucide-react';
import { navigator } from '@/core/router/navigator';
import { useVisibilityNotifier } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { RecommendFollowPage } from '@/shared/people/recommend_follow';
import { VerticalFeed } from './feed/vertical_feed';
import { HotGrid } from './hot/hot_grid';
import { ShortVideoIndexController, ShortVideoTab, shortVideoTabs } from './short_video_index_controller';
import styles from './short_video_index_page.module.css';

/**
 * The labels serve as keys for the panels, so they have to stay distinct.
 */
const labelOf = ({ label }: (typeof shortVideoTabs)[number]) => label;

/** The tab 短视频. It is dark in both themes: the pictures lead. */
export function ShortVideoIndexPage() {
  // The controller checks this before it answers a refresh event, which other pages use too.
  const visibility = useVisibilityNotifier();
  const controller = usePageController(() => new ShortVideoIndexController(visibility));

  // Picks the panel by its index; whatever is neither hot nor recommended falls through to the
  // followed feed.
  const panel = (_: unknown, index: number) => {
    if (index === ShortVideoTab.hot) return <HotGrid list={controller.hot} />;
    if (index === ShortVideoTab.recommended)
      return <VerticalFeed feed={controller.recommended} label="推荐视频" refreshes />;
    // Following somebody from the empty view loads the feed again, so that their videos can take
    // its place.
    const empty = <RecommendFollowPage isDark onFollowed={() => controller.followed.refresh()} />;
    return <VerticalFeed feed={controller.followed} label="关注的视频" refreshes empty={empty} />;
  };

  return (
    <div className={styles.page} data-theme="dark">
      <TabPanels at={controller.at} items={shortVideoTabs} keyOf={labelOf} panel={panel} />
      <header className={styles.header}>
        <IconButton label="发布视频" onClick={() => controller.openUpload()}>
          <Icon of={SquarePlus} size={23} />
        </IconButton>
        <TabBar at={controller.at} tabs={shortVideoTabs} onTap={(index, again) => controller.tapTab(index, again)} />
        <IconButton label="搜索" onClick={() => void navigator.push('/search')}>
          <Icon of={Search} size={23} />
        </IconButton>
      </header>
    </div>
  );
}
