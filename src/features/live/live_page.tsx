/*
 * Shows the controller's web view over the whole page and lays a sketch or an error over it,
 * depending on the controller's `page` state. The web view stays mounted in every state, so a page
 * that is merely late can still arrive and clear the error by itself.
 */
import { useEffect } from 'react';
import { ServerConfig } from '@/core/globals/server_config';
import { useVisibilityNotifier } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { ErrorView } from '@/kit/widgets/status_view';
import { WebView } from '@/platform/page/web_view/web_view';
import styles from './live_page.module.css';
import { LivePageController } from './live_page_controller';

/**
 * The sketch uses this list twice: five placeholders in the upper row, after `slice(1)`, and six
 * below.
 */
const cards = [1, 2, 3, 4, 5, 6];

/** The tab 直播: the service's own live application on the whole page. */
export function LivePage() {
  // Handed over as a notifier and not as a value, so the controller can read the current
  // visibility at each pulse or call from the page.
  const isVisible = useVisibilityNotifier();
  const controller = useOwned(() => new LivePageController(isVisible));
  const { page } = useStore(controller);
  // The constructor already makes the web view; loading, subscriptions and the pulse begin only
  // here, after mounting.
  useEffect(() => {
    controller.start();
  }, [controller]);
  return (
    <div className={styles.page}>
      <WebView view={controller.view} className={styles.view} />
      {page === 'coming' && (
        <div className={styles.sketch} role="status" aria-label="直播加载中">
          <p>
            {cards.slice(1).map((card) => (
              <i key={card} />
            ))}
          </p>
          <div>
            {cards.map((card) => (
              <i key={card} />
            ))}
          </div>
        </div>
      )}
      {(page === 'late' || page === 'failed') && (
        <div className={styles.failed}>
          <ErrorView
            text={ServerConfig.baseUrl === '' ? '服务器地址未初始化' : '加载失败'}
            action={{ text: '重试', run: () => void controller.retry() }}
          />
        </div>
      )}
    </div>
  );
}
