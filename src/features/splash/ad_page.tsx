/*
 * Shows the advertiser's picture with a countdown until its controller leads on to the home shell.
 * A tap on the picture follows the advertisement, while the skip button leaves without handing it
 * on.
 */
import { useEffect, useState } from 'react';
import type { RouteProps } from '@/core/router/page';
import { useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { Mark } from '@/kit/widgets/marks';
import { AdController } from './ad_controller';
import styles from './ad_page.module.css';

/** A picture of an advertiser between the splash and the home shell. */
export function AdPage({ args }: RouteProps<'/ad'>) {
  const entry = useEntry();
  const controller = useOwned(() => new AdController(entry, args));
  const { countdown } = useStore(controller);
  const [address, setAddress] = useState('');
  // Starting may leave the page at once, so it waits for an effect instead of running during
  // render.
  useEffect(() => {
    entry.barIcons.value = 'light';
    controller.start();
  }, [controller, entry]);
  // The browser keeps the picture's bytes for as long as the address exists, so it is revoked when
  // the arguments change or the page goes.
  useEffect(() => {
    if (!args?.imageBytes) return;
    const made = URL.createObjectURL(new Blob([args.imageBytes as Uint8Array<ArrayBuffer>]));
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [args]);

  // `address` is still empty on the first render, so only the skip button is there until the
  // effect has made one.
  return (
    <div className={styles.page}>
      {address && (
        <button type="button" className={styles.picture} aria-label="查看广告" onClick={() => void controller.follow()}>
          <img src={address} alt="" />
        </button>
      )}
      {address && (
        <div className={styles.mark}>
          <Mark look="ad">广告</Mark>
        </div>
      )}
      <button type="button" className={styles.skip} onClick={() => controller.leave()}>
        {countdown} 跳过
      </button>
    </div>
  );
}
