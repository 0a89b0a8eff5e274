import { Application } from '@/core/foundation/event_bus';
import { LiveBackEvent, LiveTabVisibilityEvent } from '@/core/foundation/events';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { navigator } from '@/core/router/navigator';
import { BlocObj } from '@/core/state/bloc_obj';
import { Store, type ValueNotifier } from '@/core/state/notifier';
import { watch } from '@/core/state/watched';
import { appLog } from '@/core/utils/log_service';
import { anyText, isObject, type JsonObject } from '@/domain/parse';
import type { EmbeddedWebView } from '@/platform/contract/web_view';
import { phone } from '@/platform/phone';
import { AdService } from '@/shared/advertising/ad_service';
import { getLiveUserAgent, LivePreloader } from '@/shared/live/live_preloader';
import { bridge } from './bridge';

interface LiveState {
  /** `late` may still come; whoever waits is told, and may try anew. */
  page: 'coming' | 'late' | 'there' | 'failed';
}

const longestSketch = 8000;
/** From then on the page has been read, and only its pictures may be missing. */
const read = 40;
const longestWaitForPreloader = 2000;
/** How often the page is asked whether it is still there: a page that has crashed says nothing. */
const betweenChecks = 10_000;

/** The service's live application and what it asks of the client. */
export class LivePageController extends Store<LiveState> {
  readonly view: EmbeddedWebView;
  private sketch: ReturnType<typeof setTimeout> | undefined;
  private pulse: ReturnType<typeof setInterval> | undefined;
  private percent = 0;
  private url = '';
  private guid = '';
  private stopHearing = () => {};

  constructor(
    /** Only while somebody sees the application does it open pages. */
    private readonly isVisible: ValueNotifier<boolean>,
  ) {
    super({ page: 'coming' });
    this.view = phone.createWebView({
      userAgent: getLiveUserAgent(),
      progress: (percent) => {
        this.percent = percent;
      },
      loadStop: () => this.show(),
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
    let wasSignedIn = BlocObj.user.isLogin;
    void LivePreloader.instance.finish(longestWaitForPreloader).then(() => this.load());
    const stops = [
      Application.eventBus.on(LiveBackEvent, () => {
        this.view.evaluate('history.back()').catch(() => {});
      }),
      // The application speaks as whoever its address names.
      watch(SessionStore, () => {
        if (this.guid !== SessionStore.localData.user_guid) this.loadAnew();
      }),
      // What somebody has said there goes with them.
      BlocObj.user.subscribe(() => {
        if (wasSignedIn && !BlocObj.user.isLogin) this.loadAnew();
        wasSignedIn = BlocObj.user.isLogin;
      }),
    ];
    this.stopHearing = () => {
      for (const stop of stops) stop();
    };
    this.pulse = setInterval(() => {
      if (this.isVisible.value) void this.check();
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
    this.startOver();
    await this.view.clearCache().catch(() => {});
    if (this.disposed) return;
    if (this.url === '') this.load();
    else this.view.reload();
  };

  private loadAnew(): void {
    if (this.url === '') return;
    this.startOver();
    this.load();
  }

  private startOver(): void {
    this.showSketch();
    this.showBar();
  }

  private showSketch(): void {
    clearTimeout(this.sketch);
    this.percent = 0;
    this.set({ page: 'coming' });
    this.sketch = setTimeout(() => {
      if (this.state.page !== 'coming') return;
      if (this.percent >= read) this.show();
      else this.set({ page: 'late' });
    }, longestSketch);
  }

  private show(): void {
    // The answer is of no interest.
    this.view.evaluate(bridge).catch(() => {});
    if (this.state.page !== 'failed') this.set({ page: 'there' });
  }

  private load(): void {
    if (this.disposed) return;
    if (ServerConfig.baseUrl === '') {
      this.set({ page: 'failed' });
      return;
    }
    this.guid = SessionStore.localData.user_guid;
    const { top, bottom } = phone.insets.value;
    // It signs the device in: it is nobody's to read.
    this.url = ServerConfig.buildRemoteLiveSdkUrl(bottom, top);
    this.view.load(this.url);
  }

  private fail(): void {
    this.set({ page: 'failed' });
    this.showBar();
  }

  /** An application that hid the bar and is gone cannot bring it back. */
  private showBar(): void {
    Application.eventBus.fire(new LiveTabVisibilityEvent(true));
  }

  /** A page that was there and has no title any more has crashed; one that is on its way is left alone. */
  private async check(): Promise<void> {
    if (this.state.page !== 'there') return;
    const title = await this.view.evaluate('document.title').catch(() => '');
    if (this.disposed || this.state.page !== 'there' || anyText(title) !== '') return;
    appLog('[LivePage] 页面没有响应，重新加载');
    await this.retry();
  }

  private hear([name, given]: unknown[]): void {
    const action = anyText(name);
    if (action === '') return;
    appLog(`[LivePage] JS event: ${action}`);
    if (action === 'hideTab' || action === 'showTab')
      Application.eventBus.fire(new LiveTabVisibilityEvent(action === 'showTab'));
    if (!this.isVisible.value) return;
    if (action === 'jumpToLogin')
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
