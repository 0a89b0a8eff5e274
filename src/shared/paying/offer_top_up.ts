import { navigator } from '@/core/router/navigator';
import { KxDialog } from '../dialogs/kx_dialog';

/** The wallet holds too little. Answers whether the person went to fill it, once they are back. */
export async function offerTopUp(): Promise<boolean> {
  const goes = await KxDialog.ask({ title: '余额不足', text: '账户余额不足，是否去充值？', yes: '去充值' });
  if (goes) await navigator.push('/my/recharge');
  return goes;
}
