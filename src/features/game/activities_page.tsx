/*
 * Lists the promotions that the opener passed along and opens the tapped one through a
 * `GamePlayFlow`. The page loads nothing itself: cards and count both come from the route's
 * arguments, and the flow tells which card is being waited for.
 */
import { ChevronRight } from 'lucide-react';
import { useState } from 'react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useValue } from '@/core/state/use_store';
import { KxCachedImage } from '@/kit/pictures/kx_cached_image';
import { BackButton } from '@/kit/widgets/back_button';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { EmptyView } from '@/kit/widgets/status_view';
import styles from './activities_page.module.css';
import { GamePlayFlow } from './play_flow';

/** Every promotion of the lobby. */
export function GameActivitiesPage({ args }: RouteProps<'/game/activities'>) {
  const entry = useEntry();
  // Kept in state so that one flow serves the whole visit. A new one for each render would lose
  // track of the promotion under way.
  const [flow] = useState(() => new GamePlayFlow({ offersForPromotionsOnly: true }));
  // Compared with the cards by identity, not by id. The spinner shows only while the flow holds
  // the very object that the click gave it.
  const wanted = useValue(flow.wanted);
  // Opened without arguments, the page shows a count of 0 and the empty view instead of failing.
  const promotions = args?.promotions ?? [];
  return (
    <div className={styles.page}>
      <header className={styles.head}>
        <BackButton onClick={() => entry.close()} />
        <div>
          <h1>潮流活动</h1>
          <p>精选福利 · 限时热推</p>
        </div>
        <span>{promotions.length} 活动</span>
      </header>
      <div className={styles.list}>
        {promotions.length === 0 && <EmptyView text="暂无活动" note="稍后再来看看吧" />}
        {promotions.map((promotion) => (
          <button key={promotion.id} type="button" className={styles.card} onClick={() => void flow.open(promotion)}>
            <KxCachedImage path={promotion.image_url} placeholder="largePoster" />
            <span className={styles.mark}>限时福利</span>
            <span className={styles.words}>
              <span>
                <b>{promotion.name || '精选活动'}</b>
                <small>{promotion.description || '福利放送中'}</small>
              </span>
              <i>
                进入
                {promotion === wanted ? <Spinner size={14} /> : <Icon of={ChevronRight} size={14} />}
              </i>
            </span>
          </button>
        ))}
      </div>
    </div>
  );
}
