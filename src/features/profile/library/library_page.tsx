/*
 * Lays out two tabs, videos at place 0 and dramas at place 1, under one header whose edit button
 * belongs to the tab in view. The tab position is the shared state: the bar and the panels both
 * take it, and its index picks the button. A busy choice on either side locks the bar and marks
 * the panels against swiping.
 */
import { Film, TvMinimalPlay } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { useStore, useValue } from '@/core/state/use_store';
import type { Choice, RowKey } from '@/kit/choosing/choice';
import { EditButton } from '@/kit/choosing/choice_bar';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './library_page.module.css';

/** One half of what a person has kept. */
interface LibraryTab<Key extends RowKey = RowKey> {
  /** Without it there is nothing to remove. */
  choice?: Choice<Key>;
  view: ReactNode;
}

interface LibraryPageProps {
  title: string;
  videos: LibraryTab<string>;
  dramas: LibraryTab<number>;
  /** Opens on the dramas. */
  opensDramas?: boolean;
}

const tabs = [
  { label: '长/短视频', icon: Film },
  { label: 'AI短剧', icon: TvMinimalPlay },
];
const places = [0, 1];
const keyOf = (place: number) => place;

/** Videos and dramas side by side. While something is being removed nobody leaves its tab. */
export function LibraryPage({ title, videos, dramas, opensDramas }: LibraryPageProps) {
  // Created on the first render, so a later change of opensDramas does not move the tab.
  const [at] = useState(() => new TabPosition(opensDramas ? 1 : 0));
  const here = useValue(at.index);
  // Building the array calls both hooks on every render; joining them with || would skip the
  // second and break React's hook order.
  const isBusy = [useBusy(videos.choice), useBusy(dramas.choice)].includes(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever leaves a tab is done with choosing.
  useEffect(() => {
    // Ends editing on both sides, as the effect knows the new tab but not the one that was left.
    // It runs on mounting too.
    videos.choice?.edit(false);
    dramas.choice?.edit(false);
  }, [here]);

  // A tab without a choice gets no button.
  const actions = () => {
    if (here === 0) return videos.choice && <EditButton choice={videos.choice} />;
    return dramas.choice && <EditButton choice={dramas.choice} />;
  };
  return (
    <Scaffold
      account
      title={title}
      scrolls={false}
      actions={actions()}
      header={
        <div className={styles.tabs} inert={isBusy}>
          <TabBar at={at} tabs={tabs} look="segments" />
        </div>
      }
    >
      <div className={styles.panels} data-no-swipe={isBusy || undefined}>
        <TabPanels
          at={at}
          items={places}
          keyOf={keyOf}
          panel={(place) => <div className={styles.panel}>{place === 0 ? videos.view : dramas.view}</div>}
        />
      </div>
    </Scaffold>
  );
}

/**
 * Takes the place of an absent choice, so that the hook below still has something to subscribe to
 * and is called in every case.
 */
const idle = { state: { busy: false }, subscribe: () => () => {} };
const useBusy = <Key extends RowKey>(choice: Choice<Key> | undefined): boolean =>
  useStore(choice ?? idle, (state) => state.busy);
