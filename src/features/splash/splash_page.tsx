import { CircleAlert } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { useIsDark } from '@/core/theme/use_theme';
import { Icon } from '@/kit/widgets/icon';
import { Spinner } from '@/kit/widgets/spinner';
import { SplashController } from './splash_controller';
import styles from './splash_page.module.css';

/** A start that is over sooner needs nothing that moves. */
const shortStart = 800;

/** The first page of every start. */
export function SplashPage() {
  const entry = useEntry();
  const isDark = useIsDark();
  const controller = useOwned(() => new SplashController(entry));
  const [takesTime, setTakesTime] = useState(false);
  const { status, failed } = useStore(controller);
  // Before the first picture is drawn, so that the device works meanwhile.
  useLayoutEffect(() => {
    controller.start();
    const timer = setTimeout(() => setTakesTime(true), shortStart);
    return () => {
      clearTimeout(timer);
    };
  }, [controller]);

  return (
    <div className={styles.page} data-night={isDark || undefined}>
      <img className={styles.ground} src={isDark ? '/images/login/night.webp' : '/images/splash/bg.png'} alt="" />
      <div className={styles.state} role="status">
        <div className={styles.sign}>
          {failed && <Icon of={CircleAlert} size={32} />}
          {/* A slow start is the last that should fetch a player for drawn animations. */}
          {!failed && takesTime && <Spinner size={28} brand />}
        </div>
        {status}
      </div>
      <div className={styles.brand}>
        <img src="/images/splash/logo.png" alt="" />
        云帆
      </div>
    </div>
  );
}
