/*
 * Draws one channel of the long video page. The state comes from a `ChannelController`: with
 * `allTags` selected the page lists the channel's modules as floors, with another tag it hands
 * over to the separately imported tag list. A tap in the tag bar goes to `controller.select`, and
 * the state that follows decides which of the two is drawn.
 */
import { useCallback, useRef } from 'react';
import { Application } from '@/core/foundation/event_bus';
import { RefreshChannelTabsEvent } from '@/core/foundation/events';
import { navigator } from '@/core/router/navigator';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { ChannelModule } from '@/domain/models/channel';
import type { LongVideoCategory } from '@/domain/models/video';
import { InPlace } from '@/kit/paged/in_place';
import { PagedListView } from '@/kit/paged/paged_list_view';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { PageCode, PageView } from '@/kit/widgets/page_view';
import { EmptyView } from '@/kit/widgets/status_view';
import { AdSlot } from '@/shared/advertising/ad_slot';
import { FloorSoon } from '@/shared/cards/skeleton';
import { allTags } from './card_rows';
import { ChannelController } from './channel_controller';
import { ChannelModuleFloor } from './channel_module_floor';
import { ChannelTagBar } from './channel_tag_bar';
import styles from './long_video_channel_page.module.css';

interface LongVideoChannelPageProps {
  category: LongVideoCategory;
  /** Goes to the tab of another channel; false when it has none. */
  onOpenChannel: (channelId: number) => boolean;
}

const tagList = new PageCode(() => import('./channel_tag_video_list').then((code) => code.ChannelTagVideoList));

/** One channel: its floors one below the other, or the videos of one of its tags. */
export function LongVideoChannelPage({ category, onOpenChannel }: LongVideoChannelPageProps) {
  const controller = useOwned(() => new ChannelController(category));
  const { tags, selectedTag, tagSelections, seed } = useStore(controller);
  // Given to the floor list alone; the tag list makes a ref of its own and registers it itself.
  const list = useRef<RefreshListHandle>(null);
  useRefreshOnTap(list);

  const openModule = useCallback(
    (module: ChannelModule) => {
      // Stays within the tabs where it can. Id 0 skips the first test and pushes the module's own
      // page; id 7 asks `onOpenChannel` first, and pushes that page only if no tab was found for
      // it.
      if (module.ref_channel_id > 0 && onOpenChannel(module.ref_channel_id)) return;
      void navigator.push('/channel/module_video', { module });
    },
    [onOpenChannel],
  );
  // `seed` is a dependency because the floors receive it; without it they would go on being drawn
  // with the old one.
  const floor = useCallback(
    (module: ChannelModule) => <ChannelModuleFloor module={module} adSeed={seed} onMore={openModule} />,
    [seed, openModule],
  );

  const hasTags = tags.length > 1;
  // The `of` value joins the tag to `tagSelections`: tag 海 with a count of 3 gives 海#3, and a
  // count of 4 gives another value for the same tag. The floors have one constant value, whatever
  // the count.
  return (
    <div className={styles.page} data-testid={`channel_${category.refChannelId}`}>
      {hasTags && (
        <ChannelTagBar tags={tags} selectedTag={selectedTag} onTagSelected={(tag) => controller.select(tag)} />
      )}
      <InPlace of={selectedTag === allTags ? allTags : `${selectedTag}#${tagSelections}`}>
        {selectedTag === allTags ? (
          <PagedListView
            ref={list}
            list={controller.modules}
            row={floor}
            onPull={() => Application.eventBus.fire(new RefreshChannelTabsEvent())}
            trigger={20}
            rowsClassName={styles.floors}
            estimate={1350}
            header={category.isSystemDefault && <TopAds seed={seed} />}
            rowSoon={<FloorSoon />}
            empty={<EmptyView text="暂无内容，点击刷新" onTap={() => void controller.modules.refresh()} />}
          />
        ) : (
          <PageView
            code={tagList}
            args={{
              channelId: category.refChannelId,
              tag: selectedTag,
              categoryTags: tags,
              // Selecting `allTags` switches the condition above back to the floors, so the tag
              // list whose content is gone is no longer drawn.
              onContentRemoved: () => controller.select(allTags),
            }}
          />
        )}
      </InPlace>
    </div>
  );
}

/**
 * `seed` is also the key of the small slot, so a new seed makes React drop that slot and mount a
 * fresh one. The large slot has no key and stays mounted.
 */
const TopAds = ({ seed }: { seed: number }) => (
  <div className={styles.ads}>
    <AdSlot position="recommend_page_top_large_image" className={styles.largeAd!} />
    <AdSlot key={seed} isRare position="recommend_page_top_small_image" className={styles.smallAd!} seed={seed} />
  </div>
);
