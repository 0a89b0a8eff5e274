/*
 * Shows collapsing tabs over two kinds of top: a picture that runs beneath the bar, and a plain
 * banner under an ordinary title bar. Both pages use the same tabs and the same way of making
 * lists, but each mounted page keeps lists and a tab position of its own.
 */
import { Search } from 'lucide-react';
import { useState } from 'react';
import { coverPath } from '@/core/foundation/picture_source';
import type { VideoModel } from '@/domain/models/video';
import { CollapsingTabs } from '@/kit/collapsing/collapsing_tabs';
import { PictureBar } from '@/kit/collapsing/picture_bar';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { TabPosition } from '@/kit/tabs/tab_position';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { VideoCard } from '@/shared/cards/video_card';
import { covers } from '../samples';
import styles from './kit.module.css';
import { video } from './lists';

const tabs = [{ label: '长视频' }, { label: '短视频' }, { label: '动态' }];

/** Two long lists and one of two rows. */
const createLists = () =>
  tabs.map(
    (_, tab) =>
      new PagedList<VideoModel>({
        key: ({ id }) => id,
        // Each tab starts a thousand further on, so that ids do not meet: the second tab's first
        // page holds 1001 to 1020 and gives 1020 as next. The third holds 2001 and 2002 and gives
        // 0.
        async load(cursor = tab * 1000) {
          const count = tab === 2 ? 2 : 20;
          const items = Array.from({ length: count }, (_, at) => video(cursor + at + 1));
          return { items, next: tab === 2 ? 0 : cursor + count };
        },
      }),
  );
/**
 * Made once outside the components, so that a new drawing hands the lists the same function.
 */
const draw = (one: VideoModel) => <VideoCard look="row" video={one} onPress={() => {}} />;

export function OverPicture() {
  const [at] = useState(() => new TabPosition());
  const [lists] = useState(createLists);
  // Links the two parts: the tabs report through onPinned, and the bar gets the value as gone.
  const [gone, setGone] = useState(false);
  return (
    <div className={styles.creator}>
      <PictureBar
        title="夜行者阿岚"
        gone={gone}
        actions={
          <IconButton label="搜索">
            <Icon of={Search} />
          </IconButton>
        }
      />
      <CollapsingTabs
        at={at}
        tabs={tabs}
        underBar
        sheet
        onPinned={setGone}
        header={
          <div className={styles.banner}>
            <KxCachedImage path={coverPath(covers[2]!, 2)} />
          </div>
        }
        panel={(tab) => <PagedListView list={lists[tab]!} row={draw} />}
      />
    </div>
  );
}

/**
 * Here the Scaffold brings the bar, so underBar, sheet and onPinned are left out. scrolls is false
 * because the lists are in the panels.
 */
export function UnderBar() {
  const [at] = useState(() => new TabPosition());
  const [lists] = useState(createLists);
  return (
    <Scaffold title="第1234期" scrolls={false}>
      <CollapsingTabs
        at={at}
        tabs={tabs}
        header={<div className={styles.banner} />}
        panel={(tab) => <PagedListView list={lists[tab]!} row={draw} />}
      />
    </Scaffold>
  );
}
