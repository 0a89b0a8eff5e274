/*
 * Lets the viewer choose an episode in a sheet with two tabs, the introduction and the episode
 * cells. The caller awaits show; a tap on a cell closes the sheet's entry with that episode
 * number, which becomes the result, while the close button closes it with none. The cells are
 * listed one span of numbers at a time, beginning with the span that holds the current episode.
 */
import { X } from 'lucide-react';
import { type ReactNode, useRef, useState } from 'react';
import type { Entry } from '@/core/router/navigator';
import { useChosen, useEntry } from '@/core/router/page';
import { AiDramaEpisode } from '@/domain/models/ai_drama/detail';
import { AiDrama } from '@/domain/models/ai_drama/drama';
import { useChosenInSight } from '@/kit/choosing/chosen_in_sight';
import { Sheet, showSheet } from '@/kit/dialogs/sheet';
import { TabBar } from '@/kit/tabs/tab_bar';
import { TabPanels } from '@/kit/tabs/tab_panels';
import { TabPosition } from '@/kit/tabs/tab_position';
import { IconButton } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { AiDramaPoster } from '@/shared/dramas/drama_poster';
import { aiDramaFormatHeat } from '@/shared/dramas/drama_texts';
import { isWithin, priceLabel, segmentsOf } from './episode_segments';
import styles from './episode_sheet.module.css';

interface EpisodeSheetProps {
  drama: AiDrama;
  episodes: readonly AiDramaEpisode[];
  /** The number of the episode that is on. */
  current: number;
  /**
   * Left out, the sheet opens on the episodes.
   */
  initialTab?: 'intro' | 'episodes';
  intro: ReactNode;
}

export const AiDramaEpisodeSheet = {
  /** Resolves with the number of the chosen episode. */
  show: (props: EpisodeSheetProps): Promise<number | undefined> =>
    showSheet<number>('episodes', () => (
      <Sheet>
        <EpisodeSheet {...props} />
      </Sheet>
    )).result,
};

/**
 * The order is relied on below: place 0 is the introduction and place 1 the episodes, both in the
 * first TabPosition and in panel. Labels also serve as keys, so they have to differ.
 */
const tabs = [{ label: '简介' }, { label: '选集' }];
const labelOf = ({ label }: (typeof tabs)[number]) => label;

function EpisodeSheet({ drama, episodes, current, initialTab = 'episodes', intro }: EpisodeSheetProps) {
  // The cast matches showSheet<number> above; it is what lets close take an episode number.
  const entry = useEntry() as Entry<number>;
  const chosen = useChosen(entry, current)!;
  // Made once, in the state initializer, so that a new render does not throw the viewer back to
  // the first tab. A later change of initialTab therefore has no effect.
  const [at] = useState(() => new TabPosition(initialTab === 'intro' ? 0 : 1));
  const panel = (_: unknown, place: number) =>
    place === 0 ? (
      <div className={styles.intro}>{intro}</div>
    ) : (
      <Episodes episodes={episodes} current={chosen} onChoose={(episodeNo) => entry.close(episodeNo)} />
    );
  return (
    <div className={styles.sheet}>
      <header className={styles.head}>
        <AiDramaPoster drama={drama} className={styles.poster} />
        <div>
          <h2>{drama.title}</h2>
          <p>
            {AiDrama.episodeCountLabel(drama)} · 热度 {aiDramaFormatHeat(drama.playCount)}
          </p>
        </div>
        <IconButton
          label="关闭"
          className={styles.close}
          data-testid="ai_drama_episode_sheet_close"
          onClick={() => entry.close()}
        >
          <span>
            <Icon of={X} size={16} />
          </span>
        </IconButton>
      </header>
      <div className={styles.tabs}>
        <TabBar at={at} tabs={tabs} />
      </div>
      <TabPanels at={at} items={tabs} keyOf={labelOf} panel={panel} />
    </div>
  );
}

interface EpisodesProps extends Pick<EpisodeSheetProps, 'episodes' | 'current'> {
  onChoose: (episodeNo: number) => void;
}

function Episodes({ episodes, current, onChoose }: EpisodesProps) {
  // Cut once and kept for the life of the component. The pressed state of a span button compares
  // by identity, so spans cut anew on each render would no longer match the chosen one.
  const [segments] = useState(() => segmentsOf(episodes));
  // With episodes 1 to 75 and episode 42 on, the spans are 1-30, 31-60 and 61-75, and 31-60 opens.
  // If no span holds the current number the first one opens; without episodes there is no span and
  // this stays undefined.
  const [segment, setSegment] = useState(
    () => segments.find((each) => isWithin(each, { episodeNo: current })) ?? segments[0],
  );
  const list = useRef<HTMLDivElement>(null);
  // Stands before the early return because hooks must run in the same order on every render. The
  // second argument is false when there is no span and so no list to look into.
  useChosenInSight(list, segment !== undefined);
  if (!segment) return null;
  // The span buttons appear only when there is more than one span. Cells are filtered by episode
  // number and not by index, so gaps in the numbering just leave a span with fewer cells.
  return (
    <div ref={list} className={styles.episodes}>
      {segments.length > 1 && (
        <div className={styles.segments} data-no-swipe>
          {segments.map((each, at) => (
            <button
              key={each[0]}
              type="button"
              aria-pressed={each === segment}
              data-testid={`ai_drama_episode_segment_${at}`}
              onClick={() => setSegment(each)}
            >
              {each[0]}-{each[1]}
            </button>
          ))}
        </div>
      )}
      <div className={styles.cells}>
        {episodes
          .filter((episode) => isWithin(segment, episode))
          .map((episode) => (
            <button
              key={episode.id}
              type="button"
              aria-label={`第${episode.episodeNo}集`}
              aria-current={episode.episodeNo === current}
              data-testid={`ai_drama_episode_cell_${episode.episodeNo}`}
              onClick={() => onChoose(episode.episodeNo)}
            >
              {String(episode.episodeNo).padStart(2, '0')}
              {episode.episodeNo === current && (
                <span className={styles.beat} data-testid="ai_drama_episode_playing">
                  <i />
                  <i />
                  <i />
                </span>
              )}
              {AiDramaEpisode.isPriced(episode) && <small>{priceLabel(episode)}</small>}
            </button>
          ))}
      </div>
    </div>
  );
}
