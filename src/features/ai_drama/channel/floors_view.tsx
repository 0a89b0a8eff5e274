/*
 * Lays out the channel that opens first: quick entries and a banner on top, then floors of dramas
 * with an advertisement between them. One controller supplies the paged floors, the placements and
 * the record of seen advertisements, which the banner and the gaps share. A placeholder of the
 * same shape is exported for the time before the channel itself is known.
 */
import { useCallback, useRef } from 'react';
import { AiDramaRefreshEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import type { Ad } from '@/domain/models/ad';
import { AiDramaAdPlacements } from '@/domain/models/ai_drama/ads';
import type { AiDramaChannel, AiDramaModule } from '@/domain/models/ai_drama/channel';
import type { RefreshListHandle } from '@/kit/paged/refresh_list';
import { RowsOnTheWay } from '@/kit/paged/rows_on_the_way';
import { useRefreshOnTap } from '@/kit/paged/use_refresh_on_tap';
import { Button } from '@/kit/widgets/button';
import { Heading } from '@/kit/widgets/rows';
import { SkeletonLoader } from '@/kit/widgets/skeleton';
import { AdPlace } from '@/shared/advertising/ad_place';
import type { SeenAds } from '@/shared/advertising/seen_ads';
import { AiDramaNav } from '@/shared/dramas/ai_drama_nav';
import { AiDramaPagedView } from '@/shared/dramas/ai_drama_paged_view';
import { DramaCard } from '@/shared/dramas/drama_card';
import { DramaCardSoon } from '@/shared/dramas/drama_skeleton';
import { AiDramaAdCard, AiDramaAdCarousel } from './drama_ad';
import { FloorsController } from './floors_controller';
import styles from './floors_view.module.css';
import { AiDramaQuickEntries } from './quick_entries';

interface FloorsViewProps {
  channel: AiDramaChannel;
  /** The service knows the channel under another id. */
  onResolved: (channel: AiDramaChannel) => void;
}

/** The channel that opens first: ways on, what is advertised, and floors of dramas. */
export function FloorsView({ channel, onResolved }: FloorsViewProps) {
  const controller = useOwned(() => new FloorsController(channel, onResolved));
  // Just the placements are picked, since the rows have no use for the loading flag or the error.
  const { feedAds } = useStore(controller, ({ ads }) => ads);
  const list = useRef<RefreshListHandle>(null);
  // The event reaches the list through its handle; refreshing asks for page 1, and with it for the
  // advertisements.
  useRefreshOnTap(list, AiDramaRefreshEvent);

  // No advertisement stands above the first floor. After that they take turns: with 3 of them,
  // floor 1 gets index 0, floor 3 index 2 and floor 4 index 0 again. The index is worked out
  // inside the child function, which must run only when there are advertisements: a remainder by 0
  // is NaN and finds none. The callback is kept until one of its inputs changes.
  const floor = useCallback(
    (module: AiDramaModule, at: number) => (
      <>
        {at > 0 && (
          <AdPlace ads={feedAds} className={styles.gap!}>
            {() => <Gap ad={feedAds[(at - 1) % feedAds.length]!} moduleId={module.id} seen={controller.seen} />}
          </AdPlace>
        )}
        <Floor module={module} onMore={() => void AiDramaNav.toModuleMore(module, channel)} />
      </>
    ),
    [feedAds, controller, channel],
  );
  return (
    <AiDramaPagedView
      ref={list}
      list={controller.floors}
      row={floor}
      estimate={floorHeight}
      rowsClassName={styles.floors}
      header={<Top controller={controller} />}
      rowSoon={<FloorSoon />}
    />
  );
}

/**
 * A first guess at the height of one floor, shared by the real list and the placeholder so that
 * both reckon alike.
 */
const floorHeight = 1080;

/**
 * Uses the same heading and pairs classes as Floor. A change to the layout there has to be made
 * here too, or the page jumps when the dramas arrive.
 */
const FloorSoon = () => (
  <div>
    <div className={styles.heading}>
      <SkeletonLoader width={110} height={18} />
    </div>
    <div className={styles.pairs}>
      {[0, 1, 2, 3].map((at) => (
        <DramaCardSoon key={at} />
      ))}
    </div>
  </div>
);

/**
 * A function and not a constant, because the configuration can change after this module is loaded.
 * It answers true if advertisements are announced or if those of the start already hold a banner;
 * the placeholder then keeps the banner's place free.
 */
const mayHaveBanner = () =>
  ServerConfig.adsAreComing || AiDramaAdPlacements.fromAds(ServerConfig.appConfig.ads).bannerAds.length > 0;

/** What of the first channel is known before the service has said which one that is. */
export const FloorsSoon = () => (
  <div className={styles.page}>
    <div className={styles.top}>
      <AiDramaQuickEntries />
      {mayHaveBanner() && <i className={styles.banner} />}
    </div>
    <RowsOnTheWay columns={1} estimate={floorHeight} className={styles.floors!} row={<FloorSoon />} />
  </div>
);

function Top({ controller }: { controller: FloorsController }) {
  const { ads, adsError, adsLoading } = useStore(controller);
  // The same test as hasAny in the controller, the other way round. With advertisements on the
  // page a failure is a toast; without them it is the line below. If the two tests drifted apart,
  // a failure could show twice or not at all.
  const isEmpty = ads.bannerAds.length + ads.feedAds.length === 0;
  return (
    <div className={styles.top}>
      <AiDramaQuickEntries />
      <AdPlace ads={ads.bannerAds} className={styles.banner!}>
        {() => <AiDramaAdCarousel ads={ads.bannerAds} seen={controller.seen} />}
      </AdPlace>
      {isEmpty && adsError !== '' && (
        <p className={styles.noAds}>
          {adsError}
          <Button look="tint" size="small" disabled={adsLoading} onClick={() => void controller.loadAds()}>
            重试广告
          </Button>
        </p>
      )}
    </div>
  );
}

/**
 * The module's id is part of the reported place, so the same advertisement in two gaps is told
 * apart.
 */
const Gap = ({ ad, moduleId, seen }: { ad: Ad; moduleId: number; seen: SeenAds }) => (
  <div className={styles.ad} data-testid={`ai_drama_ad_gap_${moduleId}`}>
    <AiDramaAdCard ad={ad} seen={seen} place={`ai_drama_recommend_page_${moduleId}`} />
  </div>
);

/**
 * The way to more appears only if the service has more than is shown: 6 dramas of 20 offer it, 6
 * of 6 do not.
 */
const Floor = ({ module, onMore }: { module: AiDramaModule; onMore: () => void }) => (
  <section aria-label={module.name}>
    <div className={styles.heading}>
      <Heading moreTestId="ai_drama_module_more" onMore={module.dramas.length < module.total ? onMore : undefined}>
        {module.name}
      </Heading>
    </div>
    <div className={styles.pairs}>
      {module.dramas.map((drama) => (
        <DramaCard key={drama.id} drama={drama} />
      ))}
    </div>
  </section>
);
