import { navigator } from '@/core/router/navigator';
import { KxDialog } from '../dialogs/kx_dialog';

/** There is less in the wallet than something costs. Resolves when the question has closed. */
export const offerTopUp = (): Promise<void> =>
  KxDialog.showCustomDialog(() => void navigator.push('/my/recharge'), {
    title: '余额不足',
    text: '账户余额不足，是否去充值？',
    yes: '去充值',
  });
