/*
 * Draws a page of rows that open dialogs, sheets and toasts one at a time, so each can be looked
 * at by hand. The rows hand their work to a service and keep nothing, except the appearance row,
 * whose answer goes into the page's state and comes back as the row's value.
 */
import { Monitor, Moon, Sun } from 'lucide-react';
import { useState } from 'react';
import { UserSessionService } from '@/core/services/user_session_service';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import { runWithLoading } from '@/kit/dialogs/loading_dialog';
import { choose } from '@/kit/dialogs/sheet';
import { ToastService } from '@/kit/toast/toast_service';
import { Card, Row } from '@/kit/widgets/rows';
import { Scaffold } from '@/kit/widgets/scaffold';
import { BindPhoneDialog } from '@/shared/account/bind_phone_dialog';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';

const looks = [
  { value: 'system', label: '跟随系统', icon: Monitor },
  { value: 'light', label: '浅色', icon: Sun },
  { value: 'dark', label: '深色', icon: Moon },
];

/**
 * Waits 800 ms under the loading dialog and then rejects in any case, so the caller has to catch;
 * the waiting row does so and shows the message as an error toast.
 */
const pay = () =>
  runWithLoading('支付中...', async () => {
    await new Promise((done) => setTimeout(done, 800));
    throw new Error('余额不足');
  });

export function Dialogs() {
  // Holds a `value` from `looks`, not a label; the row looks the label up. A falsy answer from the
  // sheet leaves the choice as it was.
  const [look, setLook] = useState('system');
  const ask = () =>
    KxDialog.showCustomDialog(() => ToastService.success('已确定'), {
      title: '余额不足',
      text: '账户余额不足，是否去充值？',
      yes: '去充值',
      cancelCallBack: () => ToastService.show('已取消'),
    });
  // Asks for three toasts in one go, with no wait between them, so the later ones arrive while the
  // first is still new.
  const toasts = () => {
    ToastService.success('兑换成功');
    ToastService.error('点赞失败，网络连接超时');
    ToastService.show('今日下载次数已用完', { type: 'warning' });
  };
  return (
    <Scaffold title="弹窗">
      <Card style={{ margin: 'var(--space-12)' }}>
        <Row title="询问" onPress={() => void ask()} />
        <Row title="告知" onPress={() => KxDialog.alert('活动已经结束')} />
        <Row title="等待" onPress={() => void pay().catch((error: Error) => ToastService.error(error.message))} />
        <Row title="提示" onPress={toasts} />
        <Row title="会员专属" onPress={() => void ProfilePrivilegeHelper.showPrivilegeDialog()} />
        <Row title="绑定手机" onPress={() => void BindPhoneDialog.show()} />
        <Row title="在别处登录" onPress={() => UserSessionService.loginOut(-6)} />
        <Row
          title="外观"
          value={looks.find(({ value }) => value === look)?.label}
          onPress={() => void choose('外观', looks, look).then((chosen) => chosen && setLook(chosen))}
        />
      </Card>
    </Scaffold>
  );
}
