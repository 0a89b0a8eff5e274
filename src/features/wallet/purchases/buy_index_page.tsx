/*
 * Shows the purchases under three tabs, for long videos, short videos and AI dramas. The tab bar
 * and the panels share one position object and one array of tabs, so they stay in step.
 */
import { CirclePlay, Film, MonitorPlay } from 'lucide-react';
import { useState } from 'react';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Scaffold } from '@/kit/widgets/scaffold';
import { AiDramaBuyList } from '@/shared/dramas/ai_drama_record_list';
import styles from './buy_index_page.module.css';
import { BuyVideoListPage } from './buy_list_page';

/**
 * Each entry serves both the bar and the panels. The label is the panel's key too, so it must be
 * unique.
 */
const tabs = [
  { label: '长视频', icon: Film, view: () => <BuyVideoListPage isLong /> },
  { label: '短视频', icon: CirclePlay, view: () => <BuyVideoListPage isLong={false} /> },
  { label: 'AI短剧', icon: MonitorPlay, view: () => <AiDramaBuyList /> },
];

/** Everything that the person has bought to watch. */
export function BuyIndexPage() {
  // Kept in state, since a new position on each draw would lose the chosen tab.
  const [at] = useState(() => new TabPosition());
  return (
    <Scaffold
      title="我的购买"
      account
      scrolls={false}
      header={
        <div className={styles.tabs}>
          <TabBar at={at} tabs={tabs} look="segments" />
        </div>
      }
    >
      <TabPanels at={at} items={tabs} keyOf={({ label }) => label} panel={({ view }) => view()} />
    </Scaffold>
  );
}
