/*
 * Turns the categories into the chips of the tab bar and may place a button to the live page
 * between two of them. The position and the tap handler come from the page and go straight to
 * `TabBar`; the live button instead fires a `BottomNavTo` event on the bus.
 */
import { Flame, Heart, type LucideIcon, Sparkles } from 'lucide-react';
import { useMemo } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { BottomNavTo } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { Tab } from '@/core/router/home_tabs';
import { followTab, hotTab } from '@/core/services/channel_tabs';
import type { LongVideoCategory } from '@/domain/models/video';
import { TabBar } from '@/kit/tabs/tab_bar';
import type { TabPosition } from '@/kit/tabs/tab_position';
import styles from './long_video_category_tab_bar.module.css';

interface LongVideoCategoryTabBarProps {
  tabs: readonly LongVideoCategory[];
  at: TabPosition;
  onTabTapped: (index: number, again: boolean) => void;
}

function iconOf({ id, isSystemDefault }: LongVideoCategory): LucideIcon | undefined {
  // The flag is tested before the id, so a system default tab has this icon whatever its id.
  if (isSystemDefault) return Sparkles;
  return id === hotTab ? Flame : id === followTab ? Heart : undefined;
}

const ToLive = () => (
  <button type="button" className={styles.live} onClick={() => Application.eventBus.fire(new BottomNavTo(Tab.live))}>
    <span>
      <img src="/images/avatar/10.jpg" alt="" />
    </span>
    看直播
  </button>
);

/** One chip for each tab; the way to the live page stands before the rankings. */
export function LongVideoCategoryTabBar({ tabs, at, onTabTapped }: LongVideoCategoryTabBarProps) {
  const chips = useMemo(() => tabs.map((tab) => ({ id: tab.id, label: tab.tabName, icon: iconOf(tab) })), [tabs]);
  // Looks for a system default tab with the rankings directly after it. In the order follow,
  // default, rankings this is 1, and the button goes in after index 1. With another tab between
  // the two it is -1, and the button is left out, as it is in verifying mode.
  const beforeHot = tabs.findIndex((tab, place) => tab.isSystemDefault && tabs[place + 1]?.id === hotTab);
  return (
    <TabBar
      look="chips"
      at={at}
      tabs={chips}
      onTap={onTabTapped}
      between={
        beforeHot < 0 || ServerConfig.verifyingMode ? undefined : { after: beforeHot, view: <ToLive key="live" /> }
      }
    />
  );
}
