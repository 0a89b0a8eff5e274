/*
 * Draws the home screen around one controller, whose state says which tab is current and whether
 * the bottom bar shows. A tap goes from the bar to the controller and comes back as new state,
 * from which the pages, the bar, the status bar icons and the floating button are derived. Half a
 * second after the first screen stands, a timer fetches the icons and page code that later taps
 * will need.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { homeTabs, Tab } from '@/core/router/home_tabs';
import { navigator } from '@/core/router/navigator';
import { type PageProps, useEntry } from '@/core/router/page';
import { PerformanceMonitorService } from '@/core/services/monitoring/performance_monitor_service';
import { usePageController } from '@/core/state/base_page_controller';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { useIsDark } from '@/core/theme/use_theme';
import { FloatingAiButton, type Place } from './floating_ai_button';
import { HomeBottomNavBar, preloadIcons } from './home_bottom_nav_bar';
import { HomePageContainer } from './home_page_container';
import { type HomeArguments, HomePageController } from './home_page_controller';
import styles from './index_page.module.css';
import { OfflineBanner } from './offline_banner';

const { instance: monitor } = PerformanceMonitorService;

/** Where most taps lead. The dark ones would otherwise come in as a white page. */
const next = ['/longvideo_player', '/ai_drama/player', '/shortvideo_player', '/search', '/ai/role_list'];

/** A tap on another tab, or on a film, waits for no code. */
async function prefetchPages(): Promise<void> {
  // Each fetch is awaited before the next begins, so the tabs come first and the paths in `next`
  // follow in their order.
  for (const { page } of Object.values(homeTabs)) await navigator.routes.prefetch(page);
  for (const page of next) await navigator.routes.prefetch(page);
}

/** Tabs whose header is dark or red in both themes. */
const colouredTabs: readonly Tab[] = [Tab.longVideo, Tab.shortVideo, Tab.drama];

/** The home shell: seven tabs that keep their place, and what floats above them. */
export function IndexPage({ args }: PageProps<HomeArguments | undefined>) {
  const entry = useEntry();
  const controller = usePageController(() => {
    monitor.recordStartupPhase('home_init', { stage: 'before_first_screen' });
    return new HomePageController(entry, args);
  });
  const { currentIndex, isBottomNavVisible } = useStore(controller);
  const { unreadChatMsgCount } = useStore(BlocObj.global);
  const dark = useIsDark();
  // Kept here and not in the button, which is unmounted on other tabs and whenever the bar hides;
  // so it comes back where it was left. Undefined until it is first moved.
  const [place, setPlace] = useState<Place>();
  const tab = currentIndex as Tab;

  // A layout effect runs before the browser paints, so the icons change together with the tab.
  // `Tab.drama` asks for light ones with or without the bar, an uncoloured tab only while the bar
  // is hidden.
  useLayoutEffect(() => {
    // Where the bar has made room, a film fills the screen.
    entry.barIcons.value = colouredTabs.includes(tab) || !isBottomNavVisible ? 'light' : undefined;
  }, [entry, tab, isBottomNavVisible]);
  useEffect(() => {
    monitor.recordStartupPhase('home_first_screen', { stage: 'after_first_screen' });
    entry.backGuard = () => {
      controller.handleBackPress();
      return false;
    };
    // The cleanup clears this timer, so a home that is left within 500 ms fetches nothing.
    const timer = setTimeout(() => {
      monitor.recordStartupPhase('home_idle', { stage: 'idle_after_first_screen' });
      preloadIcons();
      void prefetchPages();
    }, 500);
    return () => clearTimeout(timer);
  }, [controller, entry]);

  return (
    <div className={styles.shell} data-tab={tab} data-testid="home">
      <OfflineBanner />
      <div className={`${styles.pages} ${isBottomNavVisible ? styles.aboveBar : ''}`}>
        <HomePageContainer current={tab} />
      </div>
      {isBottomNavVisible && tab === Tab.longVideo && <FloatingAiButton place={place} onMove={setPlace} />}
      {isBottomNavVisible && (
        <HomeBottomNavBar
          current={tab}
          immersive={tab === Tab.shortVideo}
          dark={dark}
          unread={unreadChatMsgCount}
          reduced={ServerConfig.verifyingMode}
          onTap={(tapped) => controller.onTabTapped(tapped)}
        />
      )}
    </div>
  );
}
