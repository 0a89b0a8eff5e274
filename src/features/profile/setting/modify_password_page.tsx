import { KeyRound } from 'lucide-react';
import { go } from '@/core/router/go';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Scaffold } from '@/kit/widgets/scaffold';
import styles from './modify_password_page.module.css';

/** A password is changed with a code that the bound phone receives. */
export const ModifyPasswordPage = () => (
  <Scaffold account title="修改密码">
    <div className={styles.content}>
      <span className={styles.badge}>
        <Icon of={KeyRound} size={30} />
      </span>
      <p>用绑定手机号收到的验证码设置新的登录密码。</p>
      <Button wide onClick={go('/forgot_password')}>
        验证手机号
      </Button>
    </div>
  </Scaffold>
);
