import { CirclePlay, Film, Plus, ScrollText } from 'lucide-react';
import { useState } from 'react';
import type { PageProps } from '@/core/router/page';
import { isObject } from '@/domain/parse';
import { TabBar } from '@/shared/tabs/tab_bar';
import { TabPanels } from '@/shared/tabs/tab_panels';
import { TabPosition } from '@/shared/tabs/tab_position';
import { Button } from '@/shared/widgets/button';
import { Icon } from '@/shared/widgets/icon';
import { Scaffold } from '@/shared/widgets/scaffold';
import { showPublishMenu } from './publish_menu';
import { MyThreads, MyVideos } from './works_list';
import styles from './works_page.module.css';

const tabs = [
  { label: '长视频', icon: Film },
  { label: '短视频', icon: CirclePlay },
  { label: '动态', icon: ScrollText },
];
const kinds = ['longvideo', 'shortvideo', 'thread'];
const keyOf = (kind: string) => kind;

const panel = (kind: string) => (
  <div className={styles.panel}>{kind === 'thread' ? <MyThreads /> : <MyVideos long={kind === 'longvideo'} />}</div>
);

/** What the viewer has published, and what still waits. `type` names the tab that it opens on. */
export function MyWorksPage({ args }: PageProps<unknown>) {
  const [at] = useState(() => new TabPosition(Math.max(0, isObject(args) ? kinds.indexOf(String(args.type)) : 0)));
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
