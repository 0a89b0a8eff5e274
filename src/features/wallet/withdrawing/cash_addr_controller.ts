/*
 * Holds the bank account while it is being edited and saves it. The fields set their parts of the
 * state directly, and the choice of a bank sets name and code together. Submitting joins the parts
 * into the one text the service keeps, then judges by the answer or by the refreshed user whether
 * it was saved.
 */
import { withReason } from '@/core/errors/reason_of';
import { CatalogCache } from '@/core/globals/catalog_cache';
import type { Entry } from '@/core/router/navigator';
import { UserAPI } from '@/core/services/api/api_user';
import { loadOrderBankList } from '@/core/services/order_catalogues';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store } from '@/core/state/notifier';
import { noAnswer } from '@/domain/api_answer';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { choose } from '@/kit/dialogs/sheet';
import { ToastService } from '@/kit/toast/toast_service';
import { type BankAccount, readBankAccount, writeBankAccount } from './bank_account';

const empty: BankAccount = { card: '', bank: '', code: '', holder: '' };

export class CashAddrController extends Store<BankAccount> {
  constructor(private readonly entry: Entry) {
    // Read once, so a later refresh of the user doesn't overwrite what is being typed.
    super(readBankAccount(BlocObj.user.currentUser?.payment ?? '') ?? empty);
  }

  get canSubmit(): boolean {
    const { card, code, holder } = this.state;
    // The bank's name needs no test of its own, since chooseBank sets it along with the code.
    return card !== '' && code !== '' && holder !== '';
  }

  async chooseBank(): Promise<void> {
    if (CatalogCache.orderBankList.length === 0) await runWithLoading('加载中...', loadOrderBankList);
    const banks = CatalogCache.orderBankList;
    // Asked again because the load may have left the list empty.
    if (banks.length === 0) return ToastService.error('银行列表加载失败，请稍后重试');
    const here = banks.find(({ Name }) => Name === this.state.bank);
    const choices = banks.map((value) => ({ value, label: value.Name }));
    const bank = await choose('请选择银行', choices, here);
    // Without a choice the former bank stays.
    if (bank) this.set({ bank: bank.Name, code: bank.BankCode });
  }

  async submit(): Promise<void> {
    // Fixed before the request, so the comparison below is with the text that was sent.
    const payment = writeBankAccount(this.state);
    const { isSaved, error } = await runWithLoading('正在提交...', async () => {
      const { code, error } = await UserAPI.setPayment(payment);
      if (code === 1 || code === noAnswer) await UserSessionService.refreshUserInfo();
      // An answer that was lost says nothing; the account does.
      return { isSaved: code === 1 || BlocObj.user.currentUser?.payment === payment, error };
    });
    if (!isSaved) return ToastService.error(withReason('保存失败', error));
    ToastService.success('成功保存提现地址');
    this.entry.close();
  }
}
