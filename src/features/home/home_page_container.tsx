import { useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { AppRouter } from '@/core/router/app_router';
import { VisibleWhen } from '@/core/router/page';
import { homeTabs, Tab } from './home_tabs';
import styles from './index_page.module.css';

// What is seen first is there as soon as the shell is.
void AppRouter.prefetch(homeTabs[Tab.longVideo].page);

/** The page of the chosen tab. Once opened, a tab's page stays as it is behind the others. */
export function HomePageContainer({ current }: { current: Tab }) {
  const [built, setBuilt] = useState<readonly Tab[]>(() =>
    ServerConfig.verifyingMode ? [Tab.longVideo] : [Tab.longVideo, Tab.live],
  );
  if (!built.includes(current)) setBuilt([...built, current]);
  return built.map((tab) => (
    <div
      key={tab}
      className={styles.tab}
      data-tab-page={tab}
      data-theme={tab === Tab.shortVideo ? 'dark' : undefined}
      inert={tab !== current}
      data-hidden={tab !== current || undefined}
    >
      <VisibleWhen when={tab === current}>{AppRouter.tab(homeTabs[tab].page)}</VisibleWhen>
    </div>
  ));
}
