import { parseOutsideLink } from '@/core/utils/outside_link';
import { phone } from '@/platform/phone';
import { ToastService } from '../toast/toast_service';

/** Opens a link that came from outside in another application, or says that it can't be opened. */
export async function openOutside(target: string, failure = '无法打开链接'): Promise<void> {
  const link = parseOutsideLink(target);
  if (!link || !(await phone.openOutside(link.url))) ToastService.show(failure, { length: 'long' });
}
