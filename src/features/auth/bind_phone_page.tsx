/*
 * Lets an account bind a phone number, or tells which one it already has. The user in the shared
 * store decides between the two, not the state of the form. The typed number goes to the page's
 * controller, which sends a code and then leads to the page where it is entered.
 */
import { navigator } from '@/core/router/navigator';
import { usePageController } from '@/core/state/base_page_controller';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import { Button } from '@/kit/widgets/button';
import { whyBindPhone } from '@/shared/account/bind_phone_dialog';
import { BindPhonePageController } from './bind_phone_page_controller';
import { PhoneField } from './form/fields';
import { maskedPhone } from './form/phone_number';
import { LoginScene } from './login_scene';

export function BindPhonePage() {
  const page = usePageController(() => new BindPhonePageController());
  const { phone, busy } = useStore(page);
  // No user and a user without a phone both give an empty string, and so the form.
  const bound = useStore(BlocObj.user, ({ user }) => user?.phone ?? '');
  // Here the form has no fields, and its submit just goes back.
  if (bound !== '')
    return (
      <LoginScene
        title="已绑定手机号"
        note={
          <>
            当前账号已绑定 <b>{maskedPhone(bound)}</b>，可以用它登录
          </>
        }
        onSubmit={() => void navigator.back()}
      >
        <Button wide type="submit">
          知道了
        </Button>
      </LoginScene>
    );
  return (
    <LoginScene title="绑定手机号" note={whyBindPhone} onSubmit={() => void page.sendCode()}>
      <PhoneField value={phone} error={page.errorOf('phone')} onChange={(phone) => page.edit({ phone })} />
      <Button wide type="submit" busy={busy}>
        获取验证码
      </Button>
    </LoginScene>
  );
}
