/*
 * Shows the VIP plans as cards to swipe through, or a loading or failure view when there are none
 * to show. The parent owns the plans and the loading flag and hears of page changes and retries
 * through the callbacks.
 */
import type { PricePlan } from '@/domain/models/order';
import { price } from '@/shared/money/money';
import { CustomPageView } from '@/shared/sliding/custom_page_view';
import { ErrorView, LoadingView } from '@/shared/widgets/status_view';
import { downloadAllowance } from './download_allowance';
import styles from './vip_plan_carousel.module.css';

/** By the place of the plan, not by its length. */
const pictures = ['30', '90', '365', '999'];

interface VipPlanCarouselProps {
  /** The longest first. */
  plans: readonly PricePlan[];
  isLoading: boolean;
  onChange: (index: number) => void;
  onRetry: () => void;
}

export function VipPlanCarousel({ plans, isLoading, onChange, onRetry }: VipPlanCarouselProps) {
  // Tested before the empty list, because plans that are still loading would otherwise look like a
  // failure.
  if (isLoading) return <LoadingView text="加载套餐中..." />;
  if (plans.length === 0) return <ErrorView text="套餐加载失败" retry={onRetry} />;
  return (
    <CustomPageView viewportFraction={0.85} onPageChanged={onChange} className={styles.plans}>
      {plans.map((plan, place) => (
        <Plan key={plan.id} plan={plan} level={Math.max(4 - place, 1)} picture={pictures[Math.min(place, 3)]!} />
      ))}
    </CustomPageView>
  );
}

/**
 * Level and picture both come from the place: the first plan gets level 4 and picture 30, the
 * fourth level 1 and 999, and later ones keep the fourth's values. The original price is struck
 * through only when it is higher than the present one.
 */
const Plan = ({ plan, level, picture }: { plan: PricePlan; level: number; picture: string }) => (
  <article className={styles.plan}>
    <img src={`/images/vipplan/${picture}.webp`} alt="" />
    <span className={styles.vip}>VIP</span>
    <h2>{plan.name}</h2>
    <h3>{plan.description}</h3>
    <p>无限观看，{downloadAllowance(level)}</p>
    <p className={styles.price}>
      ¥<b>{price(plan.price)}</b>
      {plan.price_origin > plan.price && <s>¥{price(plan.price_origin)}</s>}
    </p>
  </article>
);
