/*
 * Draws the first login step, where a phone number is entered and a code requested. Typing goes
 * through the controller's edit, which also clears the error, and submitting the form calls
 * sendCode. The other two ways hand over to the password page or the scanner.
 */
import { LockKeyhole, ScanLine } from 'lucide-react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { PhoneField } from './form/fields';
import { LoginPageController } from './login_page_controller';
import { LoginScene } from './login_scene';

export function LoginPage({ args }: RouteProps<'/login'>) {
  const entry = useEntry();
  const page = usePageController(() => new LoginPageController(entry, args));
  // Taking the whole state redraws the page when the error changes too, which errorOf reads from
  // the controller.
  const { phone, busy } = useStore(page);
  return (
    <LoginScene
      first
      title="登录云帆"
      note="登录后更懂你，内容更有趣"
      onSubmit={() => void page.sendCode()}
      otherwise="其他方式"
      others={[
        { icon: LockKeyhole, label: '密码登录', go: page.usePassword },
        { icon: ScanLine, label: '扫码登录', go: page.scan },
      ]}
    >
      <PhoneField value={phone} error={page.errorOf('phone')} onChange={(phone) => page.edit({ phone })} />
      <Button wide type="submit" busy={busy}>
        获取验证码
      </Button>
    </LoginScene>
  );
}
