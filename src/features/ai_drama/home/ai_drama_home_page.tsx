/*
 * Draws the home tab of the dramas: a header with search and the channel bar, and a panel for each
 * channel below. Bar and panels share the controller's one tab position, so a move in either shows
 * in both. A panel that learns its channel's real identity reports it through onResolved, and the
 * controller swaps the entry in the list. The arrow beside the bar opens a picker of all channels,
 * whose answer is turned into a move of the same position.
 */
import { ChevronDown, ChevronUp } from 'lucide-react';
import { type ComponentProps, useCallback, useMemo, useState } from 'react';
import { useVisibilityNotifier } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import type { AiDramaChannel } from '@/domain/models/ai_drama/channel';
import { SearchLink } from '@/kit/forms/search_bar';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Skeleton, SkeletonLoader } from '@/kit/widgets/skeleton';
import { EmptyView, ErrorView } from '@/kit/widgets/status_view';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { FloorsSoon, FloorsView } from '../channel/floors_view';
import { OrdersView } from '../channel/orders_view';
import { AiDramaHomeController } from './ai_drama_home_controller';
import styles from './ai_drama_home_page.module.css';
import { AiDramaChannelPicker } from './channel_picker';

const idOf = ({ id }: AiDramaChannel) => id;
/**
 * Only the default channel is drawn as floors, so only it gets their skeleton; the others yield
 * false, which renders nothing.
 */
const soonOf = ({ isDefault }: AiDramaChannel) => isDefault && <FloorsSoon />;

/** The first channel has floors of dramas, the others one list in several orders. */
const AiDramaChannelView = (props: ComponentProps<typeof FloorsView>) =>
  props.channel.isDefault ? <FloorsView {...props} /> : <OrdersView {...props} />;

/** The tab of the AI dramas: its channels side by side under one header. */
export function AiDramaHomePage() {
  const visible = useVisibilityNotifier();
  const controller = usePageController(() => new AiDramaHomeController(visible));
  const { channels, loading, errorMessage, position } = useStore(controller);
  // Kept the same between renders, as it depends on the controller alone. The id the panel was
  // built for goes to resolveChannel together with the channel that answered, so the controller
  // can find the old entry.
  const panel = useCallback(
    (channel: AiDramaChannel) => (
      <div className={styles.panel} data-testid={`ai_drama_channel_${channel.id}`}>
        <AiDramaChannelView channel={channel} onResolved={(named) => controller.resolveChannel(channel.id, named)} />
      </div>
    ),
    [controller],
  );
  // Channels that are there win over loading and errors: a reload leaves them in view, even if it
  // fails. Without channels the order is skeleton, then error, then the empty view, and the last
  // two can both load again.
  return (
    <div className={styles.page}>
      <header className={styles.top}>
        <div className={styles.header}>
          <h1>AI短剧</h1>
          <SearchLink
            hint="搜索剧名或标签"
            className={styles.search}
            testId="ai_drama_search_box"
            onPress={() => void AiDramaNav.toSearch()}
          />
        </div>
        {channels.length > 0 ? <Channels controller={controller} /> : loading && <ChannelsSkeleton />}
      </header>
      {channels.length > 0 ? (
        <TabPanels at={position} items={channels} keyOf={idOf} panel={panel} soon={soonOf} />
      ) : loading ? (
        <FloorsSoon />
      ) : errorMessage !== '' ? (
        <ErrorView text={errorMessage} retry={() => void controller.loadChannels()} />
      ) : (
        <EmptyView text="暂无内容，点击刷新" onTap={() => void controller.loadChannels()} />
      )}
    </div>
  );
}

const ChannelsSkeleton = () => (
  <div className={styles.channels}>
    <Skeleton className={styles.soon}>
      {[52, 44, 44, 44, 44].map((width, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they are all alike.
        <SkeletonLoader key={at} width={width} height={16} radius={8} />
      ))}
    </Skeleton>
  </div>
);

function Channels({ controller }: { controller: AiDramaHomeController }) {
  const { channels, position } = useStore(controller);
  const [isPicking, setPicking] = useState(false);
  // Built anew only when the list of channels changes, not when the picker opens or closes.
  const tabs = useMemo(() => channels.map(({ id, name }) => ({ id, label: name })), [channels]);
  // The arrow points up from here until the picker has resolved, with or without a choice.
  const pick = async () => {
    setPicking(true);
    const place = await AiDramaChannelPicker.show(channels, position.index.value);
    setPicking(false);
    // The channels may have been loaded anew in between.
    const now = controller.state;
    // The picker answers with a place in the list it was given, so that place is turned into an id
    // and looked up in the present list. If place 2 was channel 7 and channel 7 now stands at 1,
    // the position goes to 1. No choice, or a channel that has gone, gives -1 and nothing moves.
    const at = place === undefined ? -1 : now.channels.findIndex(({ id }) => id === channels[place]?.id);
    // Uses the position from the present state, because the one from this render is disposed once
    // the list has been replaced.
    if (at >= 0) now.position.go(at);
  };
  return (
    <div className={styles.channels}>
      <TabBar look="chips" at={position} tabs={tabs} />
      <IconButton
        label="全部频道"
        aria-expanded={isPicking}
        data-testid="ai_drama_channel_expand"
        onClick={() => void pick()}
      >
        <Icon of={isPicking ? ChevronUp : ChevronDown} />
      </IconButton>
    </div>
  );
}
