import { useEffect, useState } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { homeTabs, Tab } from '@/core/router/home_tabs';
import { navigator } from '@/core/router/navigator';
import { useVisibilityNotifier, VisibleWhen } from '@/core/router/page';
import { type NetworkQuality, NetworkQualityService } from '@/core/services/device/network_quality_service';
import { useWatched } from '@/core/state/watched';
import { wait } from '@/core/utils/wait';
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
 * Fetches the live application once the home has its pictures; the signal says that somebody has gone on to something
 * that needs the line. On a poor network it is left to whoever opens it. Resolves with true when it is there.
 */
async function fetchLiveAhead(signal: AbortSignal): Promise<boolean> {
  for (let looks = 0; looks < mostLooks; looks++) {
    await wait(betweenLooks);
    if (signal.aborted) return false;
    const home = document.querySelector(`[data-tab-page="${Tab.longVideo}"]`);
    if (!home || !hasItsPictures(home) || poor.has(NetworkQualityService.instance.quality)) continue;
    const { LivePreloader } = await import('@/shared/live/live_preloader');
    return !signal.aborted && LivePreloader.instance.startPreload(signal);
  }
  return false;
}

/** The page of the chosen tab. Once opened, a tab's page stays as it is behind the others. */
export function HomePageContainer({ current }: { current: Tab }) {
  const [built, setBuilt] = useState<readonly Tab[]>([Tab.longVideo]);
  if (!built.includes(current)) setBuilt([...built, current]);
  const isVisible = useVisibilityNotifier();
  // After a sign-in the page that asked for it stays; the others would show what a visitor sees.
  const account = useWatched(SessionStore, ({ localData }) => localData.user_guid);
  const [owner, setOwner] = useState(account);
  if (owner !== account) {
    setOwner(account);
    setBuilt([current]);
  }
  const awaitsLive = current === Tab.longVideo && !built.includes(Tab.live) && !ServerConfig.verifyingMode;
  useEffect(() => {
    if (!awaitsLive) return;
    let stay = new AbortController();
    const follow = async () => {
      stay.abort();
      stay = new AbortController();
      if (!isVisible.value) return;
      // What could not be had ahead is loaded by whoever opens it.
      const isThere = await fetchLiveAhead(stay.signal).catch(() => false);
      if (isThere) setBuilt((tabs) => (tabs.includes(Tab.live) ? tabs : [...tabs, Tab.live]));
    };
    void follow();
    const stop = isVisible.subscribe(() => void follow());
    return () => {
      stop();
      stay.abort();
    };
  }, [awaitsLive, isVisible]);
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
