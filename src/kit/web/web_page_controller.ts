import { Store } from '@/core/state/notifier';
import { parseOutsideLink } from '@/core/utils/outside_link';
import type { EmbeddedWebView, WebViewEvents } from '@/platform/contract/web_view';
import { phone } from '@/platform/phone';
import { ToastService } from '../toast/toast_service';
import { openOutside } from './open_outside';

interface WebPageState {
  /** What the page calls itself. */
  title: string;
  /** 0 to 100 while it loads. */
  percent: number;
  failure: string | undefined;
  /** A link has led here from another page. */
  canGoBack: boolean;
  /** Its own script has closed it. */
  closed: boolean;
}

export const notAllowed = '无法打开这个链接';

/** One web page of the client, and the windows that it opens. */
export class WebPageController extends Store<WebPageState> {
  readonly view: EmbeddedWebView;

  constructor(
    /** The page of a window that another one opened; a new one without. */
    given?: { window: EmbeddedWebView },
    private readonly openWindow?: (page: WebPageController) => void,
  ) {
    super({ title: '', percent: 0, failure: undefined, canGoBack: false, closed: false });
    this.view = given?.window ?? phone.createWebView(this.events);
  }

  get events(): WebViewEvents {
    return {
      loadStart: () => this.set({ percent: 5, failure: undefined }),
      progress: (percent) => this.set({ percent }),
      loadStop: () => this.set({ percent: 100 }),
      title: (title) => this.set({ title }),
      loadError: ({ isPage }) => {
        if (isPage) this.set({ percent: 100, failure: '网页加载失败，请检查网络' });
      },
      httpError: ({ status, url }) => {
        if (url === this.view.url) this.set({ percent: 100, failure: `网页无法打开（${status}）` });
      },
      ways: (canGoBack) => this.set({ canGoBack }),
      // No page can show it; another application may.
      file: (url, isFirst) => {
        void openOutside(url, notAllowed);
        if (isFirst) this.set({ closed: true });
      },
      navigation: (url) => this.mayGoTo(url),
      newWindow: (window) => {
        const page = new WebPageController({ window }, this.openWindow);
        this.openWindow?.(page);
        return page.events;
      },
      closeWindow: () => this.set({ closed: true }),
    };
  }

  load(text: string): void {
    const link = parseOutsideLink(text);
    if (link?.kind === 'web') this.view.load(link.url);
    else if (link) void this.leaveFor(link.url);
    else this.set({ failure: notAllowed });
  }

  reload(): void {
    this.set({ failure: undefined, percent: 5 });
    this.view.reload();
  }

  override dispose(): void {
    super.dispose();
    this.view.dispose();
  }

  /** A payment goes on in its own application; the page stays where it is. */
  protected mayGoTo(url: string): boolean {
    const link = parseOutsideLink(url);
    if (link?.kind === 'web') return true;
    if (link) void this.leaveFor(link.url);
    else if (!url.startsWith('about:')) ToastService.error(notAllowed);
    return url.startsWith('about:');
  }

  private async leaveFor(url: string): Promise<void> {
    if (!(await phone.openOutside(url))) ToastService.error('没有安装可以打开这个链接的应用');
  }
}
