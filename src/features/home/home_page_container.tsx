import { useDeferredValue, useEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { homeTabs, Tab } from '@/core/router/home_tabs';
import { navigator } from '@/core/router/navigator';
import { VisibleWhen } from '@/core/router/page';
import styles from './index_page.module.css';

// What is seen first is there as soon as the shell is.
void navigator.routes.prefetch(homeTabs[Tab.longVideo].page);

/** The live page loads by itself once the first tab has had its time. */
const beforeLive = 1500;

/** The page of the chosen tab. Once opened, a tab's page stays as it is behind the others. */
export function HomePageContainer({ current }: { current: Tab }) {
  const [built, setBuilt] = useState<readonly Tab[]>([Tab.longVideo]);
  if (!built.includes(current)) setBuilt([...built, current]);
  useEffect(() => {
    if (ServerConfig.verifyingMode) return;
    const build = () => setBuilt((tabs) => (tabs.includes(Tab.live) ? tabs : [...tabs, Tab.live]));
    const timer = setTimeout(build, beforeLive);
    return () => clearTimeout(timer);
  }, []);
  // The shell sets out before its first page is drawn.
  const hasLeft = useDeferredValue(true, false);
  if (!hasLeft) return null;
  return built.map((tab) => (
    <div
      key={tab}
      className={styles.tab}
      data-tab-page={tab}
      data-theme={tab === Tab.shortVideo ? 'dark' : undefined}
      inert={tab !== current}
      data-hidden={tab !== current || undefined}
    >
      <VisibleWhen when={tab === current}>{navigator.routes.tab(homeTabs[tab].page)}</VisibleWhen>
    </div>
  ));
}
