import { useDeferredValue, useEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { homeTabs, Tab } from '@/core/router/home_tabs';
import { navigator } from '@/core/router/navigator';
import { useVisibilityNotifier, VisibleWhen } from '@/core/router/page';
import { type NetworkQuality, NetworkQualityService } from '@/core/services/device/network_quality_service';
import type { ValueNotifier } from '@/core/state/notifier';
import { useWatched } from '@/core/state/watched';
import styles from './index_page.module.css';

// What is seen first is there as soon as the shell is.
void navigator.routes.prefetch(homeTabs[Tab.longVideo].page);

const betweenLooks = 500;
/** Where pictures are missing for good there is nothing to wait for. */
const mostLooks = 120;
const poor = new Set<NetworkQuality>(['poor', 'veryPoor', 'offline']);

/** Whether everything on the screen has its picture. */
function hasItsPictures(place: Element): boolean {
  const { top, bottom, left, right } = place.getBoundingClientRect();
  const seen = [...place.querySelectorAll('img')].filter((picture) => {
    const box = picture.getBoundingClientRect();
    return box.width > 0 && box.bottom > top && box.top < bottom && box.right > left && box.left < right;
  });
  return seen.length > 0 && seen.every(({ complete, naturalWidth }) => complete && naturalWidth > 0);
}

/**
 * Calls `load` when the live application can be fetched without taking anything from the home, or from a page above
 * it. On a poor network it is left to whoever opens it.
 */
function whenHomeIsComplete(isVisible: ValueNotifier<boolean>, load: () => void): () => void {
  let looks = 0;
  const timer = setInterval(() => {
    if (!isVisible.value) return;
    if (++looks > mostLooks) return clearInterval(timer);
    const home = document.querySelector(`[data-tab-page="${Tab.longVideo}"]:not([inert])`);
    if (!home || !hasItsPictures(home) || poor.has(NetworkQualityService.instance.quality)) return;
    clearInterval(timer);
    load();
  }, betweenLooks);
  return () => clearInterval(timer);
}

/** The page of the chosen tab. Once opened, a tab's page stays as it is behind the others. */
export function HomePageContainer({ current }: { current: Tab }) {
  const [built, setBuilt] = useState<readonly Tab[]>([Tab.longVideo]);
  if (!built.includes(current)) setBuilt([...built, current]);
  const isVisible = useVisibilityNotifier();
  // After a sign-in the page that asked for it stays; the others would show the person before.
  const account = useWatched(SessionStore, ({ localData }) => localData.user_guid);
  const [owner, setOwner] = useState(account);
  if (owner !== account) {
    setOwner(account);
    setBuilt([current]);
  }
  useEffect(() => {
    if (ServerConfig.verifyingMode) return;
    const preload = async () => {
      const { LivePreloader } = await import('@/shared/live/live_preloader');
      await LivePreloader.instance.startPreload();
      setBuilt((tabs) => (tabs.includes(Tab.live) ? tabs : [...tabs, Tab.live]));
    };
    // What could not be had ahead is loaded by whoever opens it.
    return whenHomeIsComplete(isVisible, () => void preload().catch(() => {}));
  }, [isVisible]);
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
