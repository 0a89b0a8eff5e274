/*
 * Turns the route's arguments into a success page whose second button leads to the list of orders;
 * arguments that are absent become empty texts.
 */
import { navigator } from '@/core/router/navigator';
import type { RouteProps } from '@/core/router/page';
import { SuccessPage } from '@/kit/dialogs/success_page';

/** Says what was paid: `{ title, description }`. */
export function PaySuccessPage({ args }: RouteProps<'/pay_success'>) {
  const { title = '', description = '' } = args ?? {};
  const okCallback = () => void navigator.push('/my/transaction');
  return <SuccessPage args={{ title, content: description, cancelText: '我知道了', okText: '查看订单', okCallback }} />;
}
