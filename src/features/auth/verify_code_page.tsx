/*
 * Connects the shared code form to the controller that signs in with the code. The form gets the
 * whole controller, and this page adds the text shown while checking and the two other ways.
 */
import { LockKeyhole, ScanLine } from 'lucide-react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { CodeForm } from './form/code_form';
import { VerifyCodePageController } from './verify_code_page_controller';

export function VerifyCodePage({ args }: RouteProps<'/verifycode'>) {
  const entry = useEntry();
  const page = usePageController(() => new VerifyCodePageController(entry, args));
  return (
    <CodeForm
      page={page}
      checking="正在登录..."
      others={[
        { icon: LockKeyhole, label: '密码登录', go: page.usePassword },
        { icon: ScanLine, label: '扫码登录', go: page.scan },
      ]}
    />
  );
}
