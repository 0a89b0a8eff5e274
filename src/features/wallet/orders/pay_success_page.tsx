import { navigator } from '@/core/router/navigator';
import type { PageProps } from '@/core/router/page';
import { isObject } from '@/domain/parse';
import { SuccessPage } from '@/kit/dialogs/success_page';

/** Says what was paid: `{ title, description }`. */
export function PaySuccessPage({ args }: PageProps<unknown>) {
  const { title = '', description = '' } = isObject(args) ? args : {};
  const okCallback = () => void navigator.push('/my/transaction');
  return <SuccessPage args={{ title, content: description, cancelText: '我知道了', okText: '查看订单', okCallback }} />;
}
