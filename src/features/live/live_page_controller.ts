import { Application } from '@/core/foundation/event_bus';
import { LiveBackEvent, LiveTabVisibilityEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { navigator } from '@/core/router/navigator';
import { Store, type ValueNotifier } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { anyText, isObject, type JsonObject } from '@/domain/parse';
import type { EmbeddedWebView } from '@/platform/contract/web_view';
import { phone } from '@/platform/phone';
import { settings } from '@/platform/settings';
import { AdService } from '@/shared/advertising/ad_service';
import { bridge } from './bridge';

interface LiveState {
  /** False while a sketch of the page stands in its place. */
  isReady: boolean;
  hasFailed: boolean;
}

/** The sketch goes by then, whatever is beneath it. */
const longestSketch = 8000;
/** How often the page is asked whether it is still there: a page that has crashed says nothing. */
const betweenChecks = 10_000;

function getLiveUserAgent(): string {
  const version = /\d+/.exec(settings().device.osVersion)?.[0] ?? '14';
  return `Mozilla/5.0 (Linux; Android ${version}) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/125.0.0.0 Mobile Safari/537.36`;
}

/** The service's live application and what it asks of the client. */
export class LivePageController extends Store<LiveState> {
  readonly view: EmbeddedWebView;
  private sketch: ReturnType<typeof setTimeout> | undefined;
  private pulse: ReturnType<typeof setInterval> | undefined;
  private url = '';
  private stopHearing = () => {};

  constructor(
    /** What the application asks for only counts while somebody sees it. */
    private readonly isVisible: ValueNotifier<boolean>,
  ) {
    super({ isReady: false, hasFailed: false });
    this.view = phone.createWebView({
      userAgent: getLiveUserAgent(),
      loadStop: () => {
        // The answer is of no interest.
        this.view.evaluate(bridge).catch(() => {});
        this.set({ isReady: true });
      },
      loadError: ({ text, isPage }) => {
        appLog(`[LivePage] ERROR: ${text}`);
        if (isPage) this.fail();
      },
      httpError: ({ status }) => {
        appLog(`[LivePage] HTTP ERROR: ${status}`);
        this.fail();
      },
      console: ({ text }) => appLog(`[LivePage] JS: ${text}`),
      navigation: (url) => /^(https?|blob|data|about):/i.test(url),
    });
    this.view.addHandler('onEvent', (...values) => this.hear(values));
  }

  start(): void {
    this.showSketch();
    this.load();
    this.stopHearing = Application.eventBus.on(LiveBackEvent, () => {
      this.view.evaluate('history.back()').catch(() => {});
    });
    this.pulse = setInterval(() => {
      if (this.isVisible.value && this.state.isReady && !this.state.hasFailed) void this.check();
    }, betweenChecks);
  }

  override dispose(): void {
    super.dispose();
    clearTimeout(this.sketch);
    clearInterval(this.pulse);
    this.stopHearing();
    this.showBar();
    this.view.dispose();
  }

  readonly retry = async (): Promise<void> => {
    this.showSketch();
    this.showBar();
    await this.view.clearCache().catch(() => {});
    if (this.disposed) return;
    if (this.url === '') this.load();
    else this.view.reload();
  };

  private showSketch(): void {
    clearTimeout(this.sketch);
    this.set({ isReady: false, hasFailed: false });
    this.sketch = setTimeout(() => this.set({ isReady: true }), longestSketch);
  }

  private load(): void {
    if (ServerConfig.baseUrl === '') {
      this.set({ hasFailed: true });
      return;
    }
    const { top, bottom } = phone.insets.value;
    // It signs the device in: it is nobody's to read.
    this.url = ServerConfig.buildRemoteLiveSdkUrl(bottom, top);
    this.view.load(this.url);
  }

  private fail(): void {
    this.set({ hasFailed: true });
    this.showBar();
  }

  /** An application that hid the bar and is gone cannot bring it back. */
  private showBar(): void {
    Application.eventBus.fire(new LiveTabVisibilityEvent(true));
  }

  private async check(): Promise<void> {
    const title = await this.view.evaluate('document.title').catch(() => '');
    if (this.disposed || anyText(title) !== '') return;
    appLog('[LivePage] 页面没有响应，重新加载');
    await this.retry();
  }

  private hear([name, given]: unknown[]): void {
    const action = anyText(name);
    if (action === '' || !this.isVisible.value) return;
    appLog(`[LivePage] JS event: ${action}`);
    if (action === 'hideTab' || action === 'showTab')
      Application.eventBus.fire(new LiveTabVisibilityEvent(action === 'showTab'));
    else if (action === 'jumpToLogin')
      void navigator.push('/login', { just_close_loginsuccess: true }).then(() => this.check());
    else if (action === 'jumpToRecharge') void navigator.push('/my/recharge').then(() => this.check());
    else if (action === 'adClick') {
      const url = anyText(readData(given).url);
      if (url !== '') void AdService.openAd(url);
    }
  }
}

function readData(text: unknown): JsonObject {
  try {
    const data: unknown = typeof text === 'string' ? JSON.parse(text) : {};
    return isObject(data) ? data : {};
  } catch {
    return {};
  }
}
