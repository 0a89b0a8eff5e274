import { navigator } from '@/core/router/navigator';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';

/** The wallet holds too little. Answers whether the person went to fill it and came back to where they were. */
export async function offerTopUp(): Promise<boolean> {
  const place = navigator.topPage;
  if (!(await KxDialog.ask({ title: '余额不足', text: '账户余额不足，是否去充值？', yes: '去充值' }))) return false;
  await navigator.push('/my/recharge');
  return navigator.topPage === place;
}

const covers = (price: number) => (BlocObj.user.currentUser?.balance ?? 0) >= price;

/** Whether the wallet covers a price. Money may have arrived since the balance was read, so a "no" is asked again. */
export async function coversNow(price: number): Promise<boolean> {
  if (!covers(price)) await runWithLoading('正在查询余额...', () => UserSessionService.refreshUserInfo());
  return covers(price);
}
