/*
 * Shows the account in use and the ways to change to another one. Phone sign-in and the return to
 * the device account first ask mayLeaveAccount, and nothing happens if it declines. The scanner is
 * opened directly. The device account is offered only once the account service has reported that
 * there is another account.
 */
import { type LucideIcon, Phone, ScanLine, Smartphone } from 'lucide-react';
import { useEffect, useState } from 'react';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useStore } from '@/core/state/use_store';
import type { User } from '@/domain/models/user';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { ToastService } from '@/kit/toast/toast_service';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { AccountService } from '@/shared/account/account_service';
import { mayLeaveAccount } from '@/shared/account/may_leave_account';
import { openHome } from '@/shared/account/open_home';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { UserAvatar } from '@/shared/people/user_avatar';
import { maskedPhone } from './form/phone_number';
import styles from './relogin_page.module.css';

async function signInByPhone(): Promise<void> {
  if (await mayLeaveAccount()) await navigator.push('/login');
}

async function backToDeviceAccount(): Promise<void> {
  if (!(await mayLeaveAccount())) return;
  // The loading dialog covers the whole switch, and its result is the reason for a failure, or
  // undefined.
  const failure = await runWithLoading('正在切换账号...', () => AccountService.enterDeviceAccount());
  // Only undefined counts as success and opens a fresh home. An empty text ends quietly on this
  // page, and other text goes into the toast.
  if (failure === undefined) openHome();
  else if (failure !== '') ToastService.error(`切换失败，${failure}`);
}

export function ReLoginPage() {
  // Selecting the user alone keeps other changes in the user store from redrawing the page. It may
  // be missing, and then the card at the top is left out.
  const user = useStore(BlocObj.user, (state) => state.user);
  const [isElsewhere, setElsewhere] = useState(false);
  // Asked once, when the page appears. A rejected question leaves the row hidden, as it was at the
  // start. The void matters because an effect may return nothing but a cleanup function, not a
  // promise.
  useEffect(() => void AccountService.hasOtherAccount().then(setElsewhere, () => {}), []);
  return (
    <Scaffold account title="切换账号">
      <div className={styles.content}>
        {user && <PresentAccount user={user} />}
        <Card>
          <Way icon={Phone} hue="#12a37f" title="手机号登录" note="用验证码或密码" go={() => void signInByPhone()} />
          <Way
            icon={ScanLine}
            hue="#2e86e6"
            title="扫描身份卡"
            note="扫另一台设备上的二维码"
            go={() => void navigator.push('/my/scan')}
          />
          {isElsewhere && (
            <Way
              icon={Smartphone}
              hue="#9160e0"
              title="本机账号"
              note="这台设备原来的账号"
              go={() => void backToDeviceAccount()}
            />
          )}
        </Card>
        <p className={styles.note}>下载的视频和设置属于这台设备，切换账号后都还在；搜索记录跟着账号走。</p>
      </div>
    </Scaffold>
  );
}

/**
 * An empty phone is shown as not bound. Masking needs exactly eleven digits, as in 13800002468,
 * which becomes 138****2468; a number of another length is shown unchanged.
 */
const PresentAccount = ({ user }: { user: User }) => (
  <Card className={styles.present}>
    <UserAvatar id={user.id} size={52} />
    <div>
      <strong>{ProfilePrivilegeHelper.displayUsername(user)}</strong>
      <span className={styles.phone}>{user.phone === '' ? '未绑定手机号' : maskedPhone(user.phone)}</span>
    </div>
    <em>当前账号</em>
  </Card>
);

interface WayProps {
  icon: LucideIcon;
  hue: string;
  title: string;
  note: string;
  go: () => void;
}

/**
 * Puts the note inside the title, so both lines belong to one pressable row.
 */
const Way = ({ icon, hue, title, note, go }: WayProps) => (
  <Row
    icon={icon}
    hue={hue}
    onPress={go}
    title={
      <span className={styles.way}>
        {title}
        <small>{note}</small>
      </span>
    }
  />
);
