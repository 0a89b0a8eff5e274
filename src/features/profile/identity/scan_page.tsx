/*
 * Shows the camera picture with a frame for the identity card, and reflects the state of a scan
 * controller that does the reading and the sign-in. While the camera starts or runs, there are a
 * hint and two actions; when it fails, a panel takes their place with a retry, the system settings
 * and the album. Reading from the album works in either case, since it does not need the camera.
 */
import { CameraOff, Flashlight, FlashlightOff, Images, type LucideIcon } from 'lucide-react';
import { useEffect, useLayoutEffect, useRef } from 'react';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { BackButton } from '@/kit/widgets/back_button';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { phone } from '@/platform/phone';
import { ScanController } from './scan_controller';
import styles from './scan_page.module.css';

/** Reads the identity card of another device and goes on as its account. */
export function ScanPage({ args }: RouteProps<'/my/scan'>) {
  const entry = useEntry();
  const video = useRef<HTMLVideoElement>(null);
  // The entry and the arguments are handed on because the controller decides, once signed in,
  // whether to close this page or open the home page.
  const controller = useOwned(() => new ScanController(entry, args));
  const { camera, torch, refusal } = useStore(controller);
  // A layout effect runs before the browser paints, so the bar icons are light from the first
  // frame over the dark page.
  useLayoutEffect(() => {
    entry.barIcons.value = 'light';
  }, [entry]);
  useEffect(() => {
    // By the time effects run the video element is mounted, so the reference is set.
    void controller.start(video.current!);
  }, [controller]);

  // The video stays mounted in every state, failure included. The retry button relies on that: it
  // starts the camera again on the same element.
  return (
    <div className={styles.page} data-theme="dark">
      <video ref={video} className={styles.camera} muted playsInline />
      {camera !== 'failed' && (
        <div className={styles.frame}>
          {camera === 'on' ? (
            <i className={styles.line} />
          ) : (
            <p role="status">
              <Spinner size={26} brand />
              正在启动摄像头...
            </p>
          )}
        </div>
      )}
      <header className={styles.bar}>
        <BackButton className={styles.back} />
        <h1>扫描身份卡</h1>
      </header>
      {camera === 'failed' ? (
        <div className={styles.failed} role="alert">
          <Icon of={CameraOff} size={56} />
          <h2>无法访问摄像头</h2>
          <p>请在系统设置中开启摄像头权限</p>
          <Button wide onClick={() => void controller.start(video.current!)}>
            重新请求权限
          </Button>
          <button type="button" className={styles.settings} onClick={() => phone.openSettings()}>
            前往系统设置
          </button>
          <p className={styles.or}>或者使用相册识别</p>
          <Button wide look="line" onClick={() => void controller.pick()}>
            从相册选择二维码
          </Button>
        </div>
      ) : (
        <>
          <div className={styles.hint} role="status">
            {refusal ? (
              <b>{refusal}</b>
            ) : (
              <>
                将身份卡二维码放入框内
                <small>自动识别，快速切换账号</small>
              </>
            )}
          </div>
          <footer className={styles.actions}>
            <Action
              icon={torch ? Flashlight : FlashlightOff}
              label={torch ? '关闭照明' : '照明'}
              isOn={torch}
              run={controller.toggleTorch}
            />
            <Action icon={Images} label="相册识别" run={() => void controller.pick()} />
          </footer>
        </>
      )}
    </div>
  );
}

/**
 * Leaving out isOn, as the album button does, gives the plain look.
 */
const Action = ({ icon, label, isOn, run }: { icon: LucideIcon; label: string; isOn?: boolean; run: () => void }) => (
  <button type="button" className={isOn ? styles.on : ''} onClick={run}>
    <span>
      <Icon of={icon} size={24} />
    </span>
    {label}
  </button>
);
