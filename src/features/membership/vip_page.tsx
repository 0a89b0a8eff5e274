/*
 * Puts together the page where membership is bought: an announcement, the plans to choose from,
 * the privileges and questions, and a dock to pay. VipPageController holds the plans and the
 * chosen index. The carousel reports a change of plan to it, the store draws the page again, and
 * the dock then shows the new plan's price and name.
 */
import { ArrowRight, Flame } from 'lucide-react';
import { useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { Icon } from '@/kit/widgets/icon';
import { Later } from '@/kit/widgets/later';
import { Words } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { price } from '@/shared/money/money';
import { PayDock } from '@/shared/money/pay_dock';
import { AnnouncementBanner } from '@/shared/notices/announcement_banner';
import { VipFaqSection } from './vip_faq_section';
import styles from './vip_page.module.css';
import { VipPageController } from './vip_page_controller';
import { VipPlanCarousel } from './vip_plan_carousel';
import { VipPrivilegeSection } from './vip_privilege_section';

export function VipPage() {
  const entry = useEntry();
  // Takes a function, so building the controller is left to the hook instead of happening on each
  // drawing.
  const page = usePageController(() => new VipPageController(entry));
  const { plans, selectPageIndex, isLoading } = useStore(page);
  // Undefined while plans is empty or the index lies beyond its end. The dock then asks for a
  // choice instead of reading a price, but its onPay stays the same.
  const plan = plans[selectPageIndex];
  return (
    <Scaffold
      title="VIP购买"
      account
      header={
        <AnnouncementBanner
          announcementType={7}
          height={25}
          backgroundColor="var(--brand-tint)"
          textColor="var(--brand-text)"
          icon={Flame}
          iconColor="var(--brand-text)"
          defaultText="会员立即生效，新买的时长接在到期日之后"
        />
      }
      footer={
        <PayDock onPay={() => page.pay()}>
          {plan ? (
            <span className={styles.pay}>
              <b>¥{price(plan.price)}</b>
              <i />
              <Words>开通{plan.name}</Words>
              <Icon of={ArrowRight} size={18} />
            </span>
          ) : (
            '请选择套餐'
          )}
        </PayDock>
      }
    >
      <VipPlanCarousel
        plans={plans}
        isLoading={isLoading}
        onChange={page.updateSelectPageIndex}
        onRetry={() => void page.loadPlans()}
      />
      <Later>
        <VipPrivilegeSection />
        <VipFaqSection />
      </Later>
    </Scaffold>
  );
}
