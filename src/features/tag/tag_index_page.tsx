/*
 * Shows the videos of one tag under two tabs, short and long. TagIndexPage tidies the route's
 * argument and shows an empty view if no tag is left; otherwise Tagged builds the tab position and
 * one search per tab and keeps them while it is mounted. Short cards get their list and its
 * continuation, while a long card opens the player with its one video.
 */
import { Search } from 'lucide-react';
import { useState } from 'react';
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import type { VideoModel } from '@/domain/models/video';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import { EmptyView } from '@/kit/widgets/status_view';
import { ShortVideoCard } from '@/shared/cards/short_video_card';
import { VideoCard } from '@/shared/cards/video_card';
import { FoundVideos } from '@/shared/searching/found_videos';

/**
 * The order is relied on below: index 0 is the short tab and 1 the long one, both in first and in
 * panel.
 */
const tabs = [{ label: '短视频' }, { label: '长视频' }] as const;
/**
 * Serves as the key of a panel, so two tabs must not share a label.
 */
const labelOf = ({ label }: (typeof tabs)[number]) => label;

/** All videos under one tag. */
export function TagIndexPage({ args }: RouteProps<'/tag'>) {
  // Missing arguments and a tag of blanks both end as an empty text, which leaves the title empty
  // and shows the empty view. A tag of " 湖 " becomes "湖" and the title "# 湖".
  const tag = args?.tag.trim() ?? '';
  const search = (
    <IconButton label="搜索" onClick={() => void navigator.push('/search')}>
      <Icon of={Search} size={22} />
    </IconButton>
  );
  return (
    <Scaffold title={tag && `# ${tag}`} actions={search} scrolls={false}>
      {tag === '' ? <EmptyView text="没有指定标签" /> : <Tagged tag={tag} first={args?.isLong ? 1 : 0} />}
    </Scaffold>
  );
}

/**
 * The prefix makes it a search by tag: "湖" is sent as "tag:湖". The search is set before the list
 * is handed out.
 */
function taggedVideos(tag: string, long: boolean): FoundVideos {
  const found = new FoundVideos(long);
  found.search(`tag:${tag}`);
  return found;
}

/** Whoever comes from a long film sees the long ones first. */
function Tagged({ tag, first }: { tag: string; first: 0 | 1 }) {
  const [at] = useState(() => new TabPosition(first));
  // The initializer runs once per mount. Built in the render itself, the list would be replaced
  // and searched anew at each tab change that renders this component.
  const [short] = useState(() => taggedVideos(tag, false));
  const [long] = useState(() => taggedVideos(tag, true));
  return (
    <>
      <TabBar at={at} tabs={tabs} />
      <TabPanels
        at={at}
        items={tabs}
        keyOf={labelOf}
        panel={(_, index) =>
          index === 0 ? (
            <PagedListView
              list={short}
              columns={2}
              estimate={299}
              emptyText="这个标签下还没有短视频"
              row={(video: VideoModel, place) => (
                <ShortVideoCard video={video} at={place} list={short} more={() => short.continuation} />
              )}
            />
          ) : (
            <PagedListView
              list={long}
              columns={2}
              estimate={179}
              emptyText="这个标签下还没有长视频"
              row={(video: VideoModel) => (
                <VideoCard
                  video={video}
                  onPress={() => void navigator.push('/longvideo_player', { longVideoModel: video, position: 0 })}
                />
              )}
            />
          )
        }
      />
    </>
  );
}
