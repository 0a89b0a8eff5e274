/*
 * Draws the sign-in with number and password. Both fields write into one controller state, and
 * each asks errorOf for its own name, so an error appears under the field it belongs to.
 * Submitting the form calls submit, whereas the forgotten-password button is of type button and so
 * doesn't submit.
 */
import { MessageSquareText, ScanLine } from 'lucide-react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { PasswordField, PhoneField } from './form/fields';
import styles from './form/fields.module.css';
import { LoginPasswordPageController } from './login_password_page_controller';
import { LoginScene } from './login_scene';

export function LoginPasswordPage({ args }: RouteProps<'/login_password'>) {
  const entry = useEntry();
  const page = usePageController(() => new LoginPasswordPageController(entry, args));
  // Subscribes to the whole state, so a change of the error alone also redraws the fields. While
  // busy is true the submit button shows it, and the controller ignores a second submit.
  const { phone, password, busy } = useStore(page);
  return (
    <LoginScene
      first
      title="密码登录"
      note="用手机号和密码登录云帆"
      place={46}
      onSubmit={() => void page.submit()}
      otherwise="其他方式"
      others={[
        { icon: MessageSquareText, label: '验证码登录', go: page.useCode },
        { icon: ScanLine, label: '扫码登录', go: page.scan },
      ]}
    >
      <PhoneField value={phone} error={page.errorOf('phone')} onChange={(phone) => page.edit({ phone })} />
      <PasswordField
        value={password}
        error={page.errorOf('password')}
        placeholder="请输入密码"
        onChange={(password) => page.edit({ password })}
      />
      <Button wide type="submit" busy={busy}>
        登录
      </Button>
      <button type="button" className={styles.forgot} onClick={() => void page.forgot()}>
        忘记密码？
      </button>
    </LoginScene>
  );
}
