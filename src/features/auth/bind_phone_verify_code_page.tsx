/*
 * Makes a controller from the route's arguments and lets the shared code form do the rest: what is
 * typed there goes to that controller.
 */
import type { RouteProps } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { BindPhoneVerifyCodePageController } from './bind_phone_verify_code_page_controller';
import { CodeForm } from './form/code_form';

export function BindPhoneVerifyCodePage({ args }: RouteProps<'/my/bindphone_verifycode'>) {
  const page = usePageController(() => new BindPhoneVerifyCodePageController(args));
  return <CodeForm page={page} checking="正在绑定..." />;
}
