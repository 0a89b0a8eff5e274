/*
 * The form for a new password: a phone, the code sent to it and the password twice. The fields
 * show the controller's state and hand each change back through edit, and their errors are asked
 * for by name. Sending a code is a step of its own, apart from the submit that resets the
 * password. The controller also gets the page's entry, because it closes the page itself when it
 * is done.
 */
import { type RouteProps, useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { ForgotPasswordPageController } from './forgot_password_page_controller';
import { CodeField, PasswordField, PhoneField } from './form/fields';
import { LoginScene } from './login_scene';

export function ForgotPasswordPage({ args }: RouteProps<'/forgot_password'>) {
  const entry = useEntry();
  const page = usePageController(() => new ForgotPasswordPageController(args, entry));
  // One busy flag serves both the code field and the submit button.
  const { phone, code, password, password2, busy } = useStore(page);
  return (
    <LoginScene title="找回密码" note="验证手机号后，设置一个新密码" place={78} onSubmit={() => void page.submit()}>
      <PhoneField value={phone} error={page.errorOf('phone')} onChange={(phone) => page.edit({ phone })} />
      <CodeField
        value={code}
        error={page.errorOf('code')}
        phone={phone}
        busy={busy}
        onChange={(code) => page.edit({ code })}
        onSend={() => void page.sendCode()}
      />
      <PasswordField
        isNew
        value={password}
        error={page.errorOf('password')}
        placeholder="新密码，6 到 20 位"
        onChange={(password) => page.edit({ password })}
      />
      <PasswordField
        isNew
        value={password2}
        error={page.errorOf('password2')}
        placeholder="再次输入新密码"
        onChange={(password2) => page.edit({ password2 })}
      />
      <Button wide type="submit" busy={busy}>
        重置密码
      </Button>
    </LoginScene>
  );
}
