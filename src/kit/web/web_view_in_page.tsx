/*
 * Shows a web page within a page of the client, whether a route asked for it or another web page
 * opened it as a window. Both ways end in `WebPage`, which draws the state of a
 * `WebPageController` and turns back, reload and close into calls on the controller or the
 * navigator's entry.
 */
import { RotateCw, X } from 'lucide-react';
import { type CSSProperties, useEffect } from 'react';
import { navigator } from '@/core/router/navigator';
import { type RouteProps, useEntry } from '@/core/router/page';
import { useOwned } from '@/core/state/use_owned';
import { useStore } from '@/core/state/use_store';
import { WebView } from '@/platform/page/web_view/web_view';
import { IconButton } from '../widgets/button';
import { Icon } from '../widgets/icon';
import { Scaffold } from '../widgets/scaffold';
import { ErrorView } from '../widgets/status_view';
import { notAllowed, WebPageController } from './web_page_controller';
import styles from './web_view_in_page.module.css';

/** A web page inside the client. */
export function WebViewInPage({ args }: RouteProps<'/web'>) {
  const { title = '', url } = args ?? { url: '' };
  const page = useOwned(() => new WebPageController(undefined, openWindow));
  // A changed address loads into the same controller, so its view stays.
  useEffect(() => page.load(url), [page, url]);
  return <WebPage page={page} title={title} />;
}

/**
 * The controller hands this function on to each window it makes, so a window can open further
 * ones.
 */
export const openWindow = (page: WebPageController): void => {
  navigator.open({ kind: 'page', name: 'web_window', view: () => <WebWindow page={page} /> });
};

/** A window that a web page has opened; it ends when it is closed. */
function WebWindow({ page }: { page: WebPageController }) {
  // The controller was made when the window was asked for, so nothing is created here.
  useOwned(() => page);
  return <WebPage page={page} title="" />;
}

/** A page of the client around a web page; its own title stands where there is none. */
export function WebPage({ page, title }: { page: WebPageController; title: string }) {
  const { title: own, percent, failure, canGoBack, closed } = useStore(page);
  const entry = useEntry();
  // Set when the page's script closes it, or when its first address turns out to be a file.
  useEffect(() => {
    if (closed) entry.close();
  }, [closed, entry]);
  // While the web page has a way back, the guard uses it and answers false; otherwise it answers
  // true. It is set anew whenever `canGoBack` changes, as it holds the value of its render.
  useEffect(() => {
    entry.backGuard = () => {
      if (canGoBack) page.view.goBack();
      return !canGoBack;
    };
  }, [canGoBack, entry, page]);
  // The close button appears only with a way back, since back then stays inside the web page. A
  // link that is not allowed offers the return, because loading it again would change nothing.
  return (
    <Scaffold
      title={title || own || '网页'}
      scrolls={false}
      actions={
        <>
          <IconButton label="刷新" onClick={() => page.reload()}>
            <Icon of={RotateCw} />
          </IconButton>
          {canGoBack && (
            <IconButton label="关闭" onClick={() => entry.close()}>
              <Icon of={X} />
            </IconButton>
          )}
        </>
      }
    >
      <div className={styles.ground}>
        <WebView view={page.view} className={styles.view} />
        {failure && (
          <div className={styles.failed}>
            <ErrorView
              text={failure}
              action={
                failure === notAllowed
                  ? { text: '返回', run: () => entry.close() }
                  : { text: '重新加载', run: () => page.reload() }
              }
            />
          </div>
        )}
        <i
          className={styles.progress}
          data-done={percent >= 100}
          style={{ '--part': percent / 100 } as CSSProperties}
        />
      </div>
    </Scaffold>
  );
}
