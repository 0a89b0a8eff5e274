import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { KxDialog } from '../dialogs/kx_dialog';

/** The wallet holds too little. Answers whether the person went to fill it, once they are back. */
export async function offerTopUp(): Promise<boolean> {
  const goes = await KxDialog.ask({ title: '余额不足', text: '账户余额不足，是否去充值？', yes: '去充值' });
  if (goes) await navigator.push('/my/recharge');
  return goes;
}

/** Whether the wallet covers a price: at once, or after the top-up that is offered otherwise. */
export async function hasEnoughMoney(price: number): Promise<boolean> {
  const covers = () => (BlocObj.user.currentUser?.balance ?? 0) >= price;
  return covers() || ((await offerTopUp()) && covers());
}
