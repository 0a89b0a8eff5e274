/*
 * Holds the state of the plan page and carries a purchase through. On start the plans come from
 * the cache and are refreshed in the background; with an empty cache a visible load runs instead.
 * A tap on pay fixes one plan, which then passes through the choice of payment, the affordable and
 * agreeOn steps and the payment itself. Prices can change on the way, so latest reloads the
 * catalogue and supplies the present version of that plan.
 */
import { withReason } from '@/core/errors/reason_of';
import { CatalogCache } from '@/core/globals/catalog_cache';
import type { Entry } from '@/core/router/navigator';
import { loadPricePlans } from '@/core/services/order_catalogues';
import { UserSessionService } from '@/core/services/user_session_service';
import { BasePageController } from '@/core/state/base_page_controller';
import { BlocObj } from '@/core/state/bloc_obj';
import type { PricePlan } from '@/domain/models/order';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { price, yuan } from '@/shared/money/money';
import { affordable, agreeOn } from '@/shared/paying/agree_on';
import { choosePayment } from '@/shared/paying/choose_payment';
import { NxWallet } from '@/shared/paying/nx_wallet';
import { payOnce } from '@/shared/paying/pay_once';

interface VipPageState {
  plans: readonly PricePlan[];
  selectPageIndex: number;
  isLoading: boolean;
}

/** The plans, and how the selected one is bought. */
export class VipPageController extends BasePageController<VipPageState> {
  readonly pageName = 'VipPage';
  private readonly wallet = new NxWallet();

  constructor(private readonly entry: Entry) {
    super({ plans: CatalogCache.pricePlans, selectPageIndex: 0, isLoading: false });
  }

  /**
   * Undefined when the list is empty, or when a refresh left fewer plans than the selected index
   * needs.
   */
  get selectedPlan(): PricePlan | undefined {
    return this.state.plans[this.state.selectPageIndex];
  }

  protected override async onInit(): Promise<void> {
    void this.wallet.load();
    void UserSessionService.refreshUserInfo();
    if (this.state.plans.length === 0) return this.loadPlans();
    // Nobody agrees to a price of yesterday.
    if (await loadPricePlans().catch(() => false)) this.set({ plans: CatalogCache.pricePlans });
  }

  readonly updateSelectPageIndex = (selectPageIndex: number): void => this.set({ selectPageIndex });

  async loadPlans(): Promise<void> {
    // A second call during a load ends here, so repeated retries do not start parallel requests.
    if (this.state.isLoading) return;
    this.set({ isLoading: true });
    // A failed load becomes false instead of throwing, so the next line still clears isLoading and
    // a retry stays possible.
    await loadPricePlans().catch(() => false);
    this.set({ isLoading: false, plans: CatalogCache.pricePlans });
  }

  /** The plan stays the one that was selected at the tap. */
  pay(): void {
    const plan = this.selectedPlan;
    if (!plan) {
      KxDialog.alert('暂无可用支付渠道，请联系在线客服');
      return;
    }
    void choosePayment({ planId: plan.id, money: plan.price, kind: 'vip' }, this.wallet, () => {
      void this.payWithBalance(plan);
    });
    // An order at a price of yesterday is refused, and then this page shows the one of today.
    void this.latest(plan);
  }

  private async payWithBalance(plan: PricePlan): Promise<void> {
    const sale = { sumOf: (plan: PricePlan) => plan.price, latest: (plan: PricePlan) => this.latest(plan) };
    const offer = await affordable(plan, sale);
    const ask = ({ price: sum }: PricePlan) => {
      // Read when the question is put, not at the tap, so the text shows the balance known by
      // then.
      const balance = BlocObj.user.currentUser?.balance ?? 0;
      const text = `本次需要支付：${price(sum)}元\n当前账户余额：${yuan(balance)}元`;
      return KxDialog.ask({ text, yes: '确定支付' });
    };
    // A falsy offer skips the question, and a falsy answer skips the purchase.
    const agreed = offer && (await agreeOn(offer, sale, ask));
    if (agreed) await this.buy(agreed);
  }

  private async latest(plan: PricePlan): Promise<PricePlan> {
    if (await loadPricePlans().catch(() => false)) this.set({ plans: CatalogCache.pricePlans });
    // Matches by id because a reload may bring new objects in another order. A plan that is no
    // longer listed comes back as it was passed in.
    return this.state.plans.find(({ id }) => id === plan.id) ?? plan;
  }

  private async buy(plan: PricePlan): Promise<void> {
    const payment = await payOnce({ kind: 'plan', id: plan.id, name: plan.name, sum: plan.price });
    if (!payment) return;
    if (payment.state === 'refused') return ToastService.error(withReason('支付失败', payment.reason));
    // Not awaited, so the success page does not wait for the new permissions.
    void UserSessionService.updateUserPermission();
    const args = {
      title: '支付成功',
      content: `您已成功使用账户余额支付：¥${price(plan.price)}元`,
      okText: '查看订单',
      cancelText: '关闭',
      okCallback: (page: Entry) => page.leadTo('/my/transaction'),
    };
    this.entry.replace('/success', args);
  }
}
