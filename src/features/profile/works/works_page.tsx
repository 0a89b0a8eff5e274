/*
 * Shows the viewer's own works in three tabs, with a button that opens the publish menu. One
 * TabPosition is shared by the tab bar and the panels, so pressing a tab and moving the panels act
 * on the same index. The page makes that position once, from the type in its route arguments.
 */
import { CirclePlay, Film, Plus, ScrollText } from 'lucide-react';
import { useState } from 'react';
import type { RouteProps } from '@/core/router/page';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { showPublishMenu } from './publish_menu';
import { MyVideoListPage, type WorkKind } from './works_list';
import styles from './works_page.module.css';

const tabs = [
  { label: '长视频', icon: Film },
  { label: '短视频', icon: CirclePlay },
  { label: '动态', icon: ScrollText },
];
/**
 * Has to keep the order of tabs above, since the two are matched by index alone: index 1 is the
 * label 短视频 there and 'shortvideo' here.
 */
const kinds: WorkKind[] = ['longvideo', 'shortvideo', 'thread'];
const keyOf = (kind: WorkKind) => kind;

const panel = (kind: WorkKind) => (
  <div className={styles.panel}>
    <MyVideoListPage kind={kind} />
  </div>
);

/** What the viewer has published, and what still waits. `type` names the tab that it opens on. */
export function MyWorksPage({ args }: RouteProps<'/my/works'>) {
  // Without arguments the page opens on the first tab. With them, 'thread' gives 2, while a type
  // that is not in kinds gives -1, which Math.max lifts to 0.
  const [at] = useState(() => new TabPosition(Math.max(0, args ? kinds.indexOf(args.type) : 0)));
  return (
    <Scaffold
      account
      title="我发布的"
      scrolls={false}
      actions={
        <Button size="small" className={styles.publish} onClick={showPublishMenu}>
          <Icon of={Plus} size={14} />
          发布
        </Button>
      }
      header={
        <div className={styles.tabs}>
          <TabBar at={at} tabs={tabs} look="segments" />
        </div>
      }
    >
      <TabPanels at={at} items={kinds} keyOf={keyOf} panel={panel} />
    </Scaffold>
  );
}
