import { useEffect, useRef } from 'react';
import { useEntry, useVisibilityNotifier } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { RefreshList, type RefreshListHandle } from '@/kit/paged/refresh_list';
import { Later } from '@/kit/widgets/later';
import { EmptyView, ErrorView, LoadingView } from '@/kit/widgets/status_view';
import styles from './game_page.module.css';
import { GamePageController, heroSlides } from './game_page_controller';
import { GameRows } from './game_rows';
import { Hero } from './hero';
import { PinnedHeader } from './pinned_header';

/** Where the header begins to take ground, and over what length, in design units of scrolling. */
const [leaves, over] = [180, 60];

/** The tab 游戏: promotions, the games of the platforms, and those that were played on this device. */
export function GamePage() {
  const isVisible = useVisibilityNotifier();
  const controller = usePageController(() => new GamePageController(isVisible));
  const { home, failure, loads } = useStore(controller);
  const entry = useEntry();
  const page = useRef<HTMLDivElement>(null);
  const list = useRef<RefreshListHandle>(null);
  const slides = home?.games.length ? heroSlides(home) : [];

  // The header blends with the finger and is not drawn again for it.
  useEffect(() => {
    const view = list.current!.element;
    const hasPicture = slides.length > 0;
    const blend = () => {
      const scrolled = (view.scrollTop * 393) / (view.clientWidth || 393);
      const part = hasPicture ? Math.min(1, Math.max(0, (scrolled - leaves) / over)) : 1;
      page.current!.style.setProperty('--t', String(part));
      if (isVisible.value) entry.barIcons.value = part < 0.5 ? 'light' : undefined;
    };
    // A phone that has lain in a game is turned back after this page is seen again.
    const sizes = new ResizeObserver(blend);
    sizes.observe(view);
    view.addEventListener('scroll', blend, { passive: true });
    const stop = isVisible.subscribe(blend);
    return () => {
      sizes.disconnect();
      stop();
      view.removeEventListener('scroll', blend);
    };
  }, [slides.length, isVisible, entry]);

  return (
    <div ref={page} className={styles.page}>
      <PinnedHeader messages={home?.rollMessages ?? []} />
      <RefreshList ref={list} onRefresh={() => controller.loadDataList()} className={styles.list}>
        {failure !== '' && <ErrorView text={failure} retry={() => void controller.startOver()} />}
        {failure === '' && !home && <LoadingView text="正在加载精彩游戏..." />}
        {failure === '' && home?.games.length === 0 && <EmptyView text="暂无游戏" />}
        {home && home.games.length > 0 && (
          <>
            {slides.length > 0 && (
              <Hero
                key={loads}
                slides={slides}
                wanted={controller.flow.wanted}
                promotions={home.promotions}
                onOpen={(one) => controller.openSlide(one)}
              />
            )}
            <Later>
              <GameRows home={home} controller={controller} />
            </Later>
          </>
        )}
      </RefreshList>
    </div>
  );
}
