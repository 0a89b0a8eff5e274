/*
 * Shows the account's identity card with its QR code, a short guide, and buttons to save the code
 * or copy the guid. The page owns one controller, starts its load on mounting and passes it to the
 * code panel, which follows the same state by itself. The user's name, number and avatar come from
 * the global user store, so they can be drawn while the code is still loading.
 */
import { Download, ImageDown, type LucideIcon, QrCode, ScanLine, ShieldCheck } from 'lucide-react';
import { useEffect } from 'react';
import { go } from '@/core/router/go';
import { UserSessionService } from '@/core/services/user_session_service';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { QrView } from '@/kit/qr/qr_view';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Card, Heading } from '@/kit/widgets/rows';
import { Sailboat } from '@/kit/widgets/sailboat';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { OwnAvatar } from '@/shared/people/own_avatar';
import { ProfilePrivilegeHelper } from '@/shared/people/profile_privilege_helper';
import { ReviewBadge } from '../review_badge';
import { useDrafts } from '../use_drafts';
import { UserGuidController } from './userguid_controller';
import styles from './userguid_page.module.css';

/**
 * Fixed content, kept outside the component so that rendering doesn't rebuild it; the titles serve
 * as React keys and must stay distinct.
 */
const uses: readonly { icon: LucideIcon; title: string; text: string }[] = [
  {
    icon: ShieldCheck,
    title: '安全保管',
    text: '身份卡二维码仅本APP扫描有效，请妥善保管，切勿泄露给他人',
  },
  { icon: ImageDown, title: '保存方式', text: '您可以将二维码保存到相册或打印到纸张上' },
  { icon: ScanLine, title: '快捷登录', text: '下次打开APP直接扫码即可登录，无需输入账号密码' },
];

/** The code with which another device signs in as this account. */
export function UserGuidPage() {
  // The page and the code panel share this one instance, so a retry in the panel also renews what
  // the save button works with.
  const controller = useOwned(() => new UserGuidController());
  const user = useStore(BlocObj.user, (state) => state.user);
  useDrafts(user);
  // Only the saving flag is used here; loading and failure are left to the panel.
  const { saving } = useStore(controller);
  // Runs once for a controller. The user is refreshed alongside the card, and a failure there is
  // swallowed because the page can still show the user it already has.
  useEffect(() => {
    void controller.load();
    void UserSessionService.refreshUserInfo().catch(() => {});
  }, [controller]);

  return (
    <Scaffold account title="身份卡">
      <div className={styles.content}>
        <Card className={styles.pass}>
          <Sailboat className={styles.sail} />
          <div className={styles.who}>
            <button type="button" className={styles.face} aria-label="编辑资料" onClick={go('/profile')}>
              <OwnAvatar user={user} className={styles.avatar} />
              {user && ProfilePrivilegeHelper.hasPendingAvatar(user) && (
                <span className={styles.review}>
                  <ReviewBadge />
                </span>
              )}
            </button>
            <div>
              <h2>{user ? user.username : '用户'}</h2>
              <p>
                <span>ID: {user?.id ?? 0}</span>
                <span className={styles.kind}>身份卡</span>
              </p>
            </div>
          </div>
          <div className={styles.code}>
            <Code controller={controller} />
            扫描二维码登录账号
          </div>
        </Card>
        <Card className={styles.use}>
          <Heading>使用说明</Heading>
          <ul>
            {uses.map(({ icon, title, text }) => (
              <li key={title}>
                <Icon of={icon} />
                <b>{title}</b>
                {text}
              </li>
            ))}
          </ul>
        </Card>
        <div className={styles.keep}>
          <Button wide busy={saving} onClick={() => void controller.save()}>
            <Icon of={Download} size={18} />
            {saving ? '保存中...' : '保存到相册'}
          </Button>
          <Button wide look="line" onClick={() => void controller.copy()}>
            复制身份码
          </Button>
        </div>
      </div>
    </Scaffold>
  );
}

/**
 * Draws one of three things: a spinner while loading, the code once there is a text, otherwise the
 * reason and a button that loads again.
 */
function Code({ controller }: { controller: UserGuidController }) {
  // The text is a getter and not part of the state, so this subscription is what redraws the panel
  // when a new signature arrives.
  const { loading, failure } = useStore(controller);
  if (loading)
    return (
      <div className={styles.square} role="status">
        <Spinner size={28} brand />
        正在生成身份卡
      </div>
    );
  // The text decides, not the failure: with a signature but no guid the failure is empty and the
  // text too, and the panel below then falls back to its general sentence.
  if (controller.text !== '') return <QrView text={controller.text} label="身份卡二维码" className={styles.qr} />;
  return (
    <div className={styles.square}>
      <Icon of={QrCode} size={40} />
      <p>{failure || '身份卡二维码获取失败'}</p>
      <button type="button" onClick={() => void controller.load()}>
        重新生成
      </button>
    </div>
  );
}
