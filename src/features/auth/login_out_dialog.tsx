/*
 * Tells a person why the account was signed out and offers three ways back in. Phone and scan open
 * a page over the dialog, while the device account is entered in place. Each way closes the
 * dialog's entry on success, and that ends the wait in the function that opened it.
 */
import { MonitorSmartphone, ShieldAlert } from 'lucide-react';
import { useState } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { NoticeCard } from '@/kit/dialogs/notice_card';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { AccountService } from '@/shared/account/account_service';

/**
 * The dialog looks its code up here with a non-null assertion, so a code passed in has to be one
 * of these two keys.
 */
const reasons: Record<number, { icon: typeof ShieldAlert; title: string; text: string }> = {
  [-6]: { icon: MonitorSmartphone, title: '设备登录提醒', text: '账号已在其他设备登录' },
  [-7]: { icon: ShieldAlert, title: '账号已封禁', text: '账号因违规已被封禁' },
};

/** Stays until somebody is signed in again; the pages that it opens lie over it. */
export async function showLoginOutDialog(code: number): Promise<void> {
  const view = (entry: Entry) => <LoginOutDialog code={code} entry={entry} />;
  await navigator.open({ kind: 'dialog', name: 'login_out', dismissible: false, view }).result;
}

function LoginOutDialog({ code, entry }: { code: number; entry: Entry }) {
  const [busy, setBusy] = useState(false);
  const signInAt = async (page: '/login' | '/my/scan') => {
    await navigator.push(page, { just_close_loginsuccess: true });
    // Coming back from the page doesn't prove a sign-in, since the person may simply have gone
    // back; then the dialog stays.
    if (BlocObj.user.isLogin) entry.close();
  };
  const beginAnew = async () => {
    setBusy(true);
    // Undefined means success, an empty text is a failure that gets no toast, and other text is
    // shown. The catch turns a rejection into such a text, so busy is reset in that case too.
    const failure = await AccountService.enterDeviceAccount().catch(() => '暂时无法登录，请稍后重试');
    setBusy(false);
    if (failure === undefined) entry.close();
    else if (failure !== '') ToastService.error(failure);
  };
  return (
    <NoticeCard {...reasons[code]!}>
      <Button wide disabled={busy} onClick={() => void signInAt('/login')}>
        手机号登录
      </Button>
      <Button wide look="line" disabled={busy} onClick={() => void signInAt('/my/scan')}>
        扫码登录
      </Button>
      <Button wide look="plain" busy={busy} onClick={() => void beginAnew()}>
        使用本机账号
      </Button>
    </NoticeCard>
  );
}
