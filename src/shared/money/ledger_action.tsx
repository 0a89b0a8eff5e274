import { navigator } from '@/core/router/navigator';
import { BarAction } from '@/kit/widgets/scaffold';

/** Leads from a page about the wallet to every entry of it. */
export const LedgerAction = () => (
  <BarAction look="red" onPress={() => void navigator.push('/my/income')}>
    资金明细
  </BarAction>
);
