/*
 * Shows the promotion link as a code, with buttons to save it as a poster or copy it, the count of
 * people, and a short guide. The page owns one controller and hands it to the part that draws the
 * code, so both read the same link and loading flag. A login starts the load, and retries go
 * through the same load method. Presses by somebody who is logged out are met by the sign-in
 * check, in the controller or before the call.
 */
import { ChevronRight, Copy, Download, LogIn, RotateCw } from 'lucide-react';
import { useLayoutEffect } from 'react';
import { go } from '@/core/router/go';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { QrView } from '@/kit/qr/qr_view';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { BarAction, Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { PublicityController } from './publicity_controller';
import styles from './publicity_page.module.css';

/** The person's own link for friends, as a code, as a text and as a poster. */
export function PublicityPage() {
  const controller = useOwned(() => new PublicityController());
  // An empty link can mean not asked, still loading or failed; the branches below tell these apart
  // with isLogin and loading.
  const { link, people, loading } = useStore(controller);
  // Login is followed on its own, because the controller's state says nothing of it.
  const isLogin = useStore(BlocObj.user, (state) => state.isLogin);
  // Before anything is seen, or it would say for a moment that the load has failed.
  useLayoutEffect(() => {
    // load sets its loading flag before its first await, so the spinner is in the state by the
    // time the browser paints. The effect runs again when isLogin changes, so a login made while
    // the page is open loads the link.
    if (isLogin) void controller.load();
  }, [controller, isLogin]);
  // Somebody logged out keeps live buttons, since save and copy start with the sign-in check
  // themselves. Somebody logged in without a link has nothing to save or copy.
  const isOff = isLogin && link === '';
  const openLedger = () => {
    // The check comes before the push, so the ledger does not open when it answers false.
    if (controller.isSignedIn()) void navigator.push('/my/income');
  };
  return (
    <div className={styles.page} data-theme="light">
      <Scaffold title="推广分享" actions={<BarAction onPress={openLedger}>资金明细</BarAction>}>
        <div className={styles.content}>
          <header className={styles.head}>
            <h2>邀请好友，一起扬帆</h2>
            <button type="button" className={styles.rate} onClick={go('/my/agent')}>
              好友开通会员，您得返利
              <Icon of={ChevronRight} size={16} />
            </button>
          </header>
          <section className={styles.card}>
            <div className={styles.frame}>
              <Code controller={controller} isLogin={isLogin} />
            </div>
            <div className={styles.ways}>
              <Button size="middle" className={styles.way} disabled={isOff} onClick={() => void controller.save()}>
                <Icon of={Download} size={16} />
                保存二维码
              </Button>
              <Button
                size="middle"
                look="line"
                className={styles.way}
                disabled={isOff}
                onClick={() => void controller.copy()}
              >
                <Icon of={Copy} size={16} />
                复制推广链接
              </Button>
            </div>
          </section>
          {/* Without a link the place of the code says already what has failed. */}
          {isLogin && people === undefined && !loading && link !== '' ? (
            <button type="button" className={styles.count} onClick={() => void controller.load()}>
              推广人数加载失败，点击重试
            </button>
          ) : (
            <button type="button" className={styles.count} onClick={go('/my/income')}>
              已推广: <b>{people ?? '—'}</b> 人
            </button>
          )}
          <section className={styles.card}>
            <h3>- 如何推广 -</h3>
            <p>将您的推广链接或二维码发给好友，好友下载并注册成功即推广成功。</p>
            <h3>- 链接打开方式 -</h3>
            <p>如果使用微信、QQ浏览器无法打开，请更换其他浏览器，如谷歌、搜狗等。</p>
          </section>
        </div>
      </Scaffold>
    </div>
  );
}

/**
 * The order of the tests matters: a link that is already there wins over loading, so a reload,
 * such as a retry for the count alone, leaves the code in its place and does not swap it for the
 * spinner.
 */
function Code({ controller, isLogin }: { controller: PublicityController; isLogin: boolean }) {
  const { link, loading } = useStore(controller);
  if (link !== '') return <QrView text={link} label="推广二维码" className={styles.code} />;
  if (loading)
    return (
      <span role="status">
        <Spinner size={28} brand />
        正在生成二维码
      </span>
    );
  // Reached with no link and no load running. For somebody logged in that means the link did not
  // come, so the press loads again; for somebody logged out the sign-in check answers first and
  // load is called only if it passes.
  return (
    <button type="button" onClick={() => controller.isSignedIn() && void controller.load()}>
      <Icon of={isLogin ? RotateCw : LogIn} size={28} />
      {isLogin ? '二维码获取失败，点击重试' : '登录后显示您的推广二维码'}
    </button>
  );
}
