/*
 * Shows the plans as cards to swipe through, or a loading or error view in their place. The
 * position of a card decides its level, which in turn sets its look and the download allowance in
 * its text.
 */
import type { PricePlan } from '@/domain/models/order';
import { CustomPageView } from '@/kit/sliding/custom_page_view';
import { ErrorView, LoadingView } from '@/kit/widgets/status_view';
import { price } from '@/shared/money/money';
import { downloadAllowance } from './download_allowance';
import { VipFace } from './vip_face';
import styles from './vip_plan_carousel.module.css';

interface VipPlanCarouselProps {
  /** The longest first. */
  plans: readonly PricePlan[];
  isLoading: boolean;
  onChange: (index: number) => void;
  onRetry: () => void;
}

/** By the place of the plan, not by its length. */
const levelAt = (place: number) => Math.max(4 - place, 1);

export function VipPlanCarousel({ plans, isLoading, onChange, onRetry }: VipPlanCarouselProps) {
  // Loading is tested first, so an empty list counts as a failure once no load is running.
  if (isLoading || plans.length === 0)
    return (
      <div className={styles.instead}>
        {isLoading ? <LoadingView text="加载套餐中..." /> : <ErrorView text="套餐加载失败" retry={onRetry} />}
      </div>
    );
  // Levels fall from 4 with the place and stop at 1: places 0, 1, 2, 3 and 4 give 4, 3, 2, 1 and
  // 1.
  return (
    <CustomPageView viewportFraction={0.85} onPageChanged={onChange} className={styles.plans}>
      {plans.map((plan, place) => (
        <div key={plan.id} className={styles.plan}>
          <VipFace level={levelAt(place)} title={plan.name} foot={<Price plan={plan} />}>
            <h3>{plan.description}</h3>
            <p>无限观看，{downloadAllowance(levelAt(place))}</p>
          </VipFace>
        </div>
      ))}
    </CustomPageView>
  );
}

/**
 * The struck-through price appears just when it is higher than the present one; equal prices show
 * a single amount.
 */
const Price = ({ plan }: { plan: PricePlan }) => (
  <span className={styles.price}>
    ¥<b>{price(plan.price)}</b>
    {plan.price_origin > plan.price && <s>¥{price(plan.price_origin)}</s>}
  </span>
);
