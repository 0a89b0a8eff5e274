/*
 * Runs one web game: it owns the web view, follows its loading, passes on what the game's script
 * asks and holds the screen while the game is in front. The constructor just creates the view;
 * start then takes the screen and loads the game, and dispose gives all of it back. Events of the
 * view become state for the page to draw, while messages of the phone's menu come in through a
 * channel. A page opened from that menu lends the screen out until it closes.
 */
import { navigator } from '@/core/router/navigator';
import { restoreScreen, WakelockOwner } from '@/core/services/device/screen';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { wait } from '@/core/utils/wait';
import { Game } from '@/domain/models/game';
import { ToastService } from '@/kit/toast/toast_service';
import type { EmbeddedWebView, WebViewEvents } from '@/platform/contract/web_view';
import { phone } from '@/platform/phone';

export interface ScriptQuestion {
  kind: 'alert' | 'confirm' | 'prompt';
  text: string;
  value: string;
  /** Undefined cancels. */
  answer: (text: string | undefined) => void;
}

interface GamePlayState {
  isLoading: boolean;
  /** 0 to 100, in steps that can be seen. */
  progress: number;
  /** Why there is no game to see. */
  failure: string | undefined;
  /** The game's script waits for it. */
  question: ScriptQuestion | undefined;
}

const userAgent =
  'Mozilla/5.0 (Linux; Android 10) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Mobile Safari/537.36';
/** A game still builds its first picture when its page has loaded. */
const afterLoad = 2000;
const smallestStep = 3;
const twice = 1000;

/**
 * The first pattern that matches gives the text; an error that fits neither gets the general one.
 */
const failures = [
  [/ERR_(PROXY|TUNNEL)_CONNECTION_FAILED/, '网络连接失败，请检查网络或关闭VPN后重试'],
  [/ERR_CONNECTION_(REFUSED|TIMED_OUT)/, '服务器连接失败，请稍后重试'],
] as const;

const menu = () => phone.channel('com.lumacast/game_overlay');
/** Without the menu the game can still be played. */
const tellMenu = (method: 'show' | 'hide') =>
  void menu()
    .invoke(method)
    .catch(() => {});

const leaveHint = '再按一次退出游戏';

/** One game on the whole screen, with the phone's floating menu over it. */
export class GamePlayController extends Store<GamePlayState> {
  readonly view: EmbeddedWebView;
  /**
   * Minus infinity makes the first step back infinitely late, so it cannot pass for a second one,
   * even at time 0.
   */
  private lastBack = Number.NEGATIVE_INFINITY;
  private isAway = false;
  /**
   * Numbers the loads, so that a delayed loadStop can tell whether a newer one has begun.
   */
  private loads = 0;

  constructor(
    private readonly game: Game,
    private readonly leave: () => void,
    private readonly openWindow: (view: EmbeddedWebView) => WebViewEvents,
  ) {
    super({ isLoading: true, progress: 0, failure: undefined, question: undefined });
    this.view = phone.createWebView({ userAgent, ...this.events });
  }

  start(): void {
    menu().handle((method, args) => this.fromMenu(method, args));
    tellMenu('show');
    this.takeScreen();
    WakelockOwner.acquire(this);
    if (Game.hasHtmlEntry(this.game)) this.view.loadHtml(this.game.url);
    else this.view.load(this.game.url);
  }

  override dispose(): void {
    // A second call does nothing, so the screen and the wakelock are not given back twice.
    if (this.disposed) return;
    // Cancelled while the state can still be set; otherwise the script's promise would stay open.
    this.state.question?.answer(undefined);
    ToastService.hide(leaveHint);
    super.dispose();
    tellMenu('hide');
    menu().handle(undefined);
    this.view.dispose();
    restoreScreen();
    WakelockOwner.release(this);
  }

  readonly reload = async (): Promise<void> => {
    // A cache that can't be cleared does not stop the reload. The controller may be disposed
    // during the wait, hence the check after it.
    await this.view.clearCache().catch(() => {});
    if (!this.disposed) this.view.reload();
  };

  /** The second of two quick ones leaves. */
  readonly back = (): boolean => {
    const now = phone.now();
    // With steps at 0, 1001 and 1500 ms the second comes too late and shows the hint again; the
    // third is 499 ms behind it and returns true.
    if (now - this.lastBack <= twice) return true;
    this.lastBack = now;
    ToastService.show(leaveHint);
    return false;
  };

  private get events(): WebViewEvents {
    return {
      loadStart: () => {
        this.loads++;
        this.set({ isLoading: true, progress: 0, failure: undefined });
      },
      progress: (percent) => {
        // From 0, a report of 2 is dropped, 3 is taken, 5 is dropped and 6 is taken. 100 passes in
        // any case, or a bar at 98 would stay there.
        if (percent === 100 || percent >= this.state.progress + smallestStep) this.set({ progress: percent });
      },
      loadStop: async () => {
        const load = this.loads;
        await wait(afterLoad);
        // If another load began during the wait, the numbers differ and the loading view stays up
        // for the new one.
        if (load === this.loads) this.set({ isLoading: false });
      },
      loadError: ({ text, isPage }) => {
        // A picture or script that fails to load does not take the game away; the page itself must
        // have failed.
        if (!isPage) return;
        appLog(`网页加载错误: ${text}`);
        const failure = failures.find(([pattern]) => pattern.test(text))?.[1] ?? '游戏加载失败，请稍后重试';
        this.set({ isLoading: false, failure });
      },
      httpError: ({ status }) => {
        appLog(`网页加载错误: HTTP ${status}`);
        this.set({ isLoading: false, failure: '游戏加载失败，请稍后重试' });
      },
      console: ({ text }) => appLog(`WebView控制台: ${text}`),
      // Other schemes, such as "intent:", get false.
      navigation: (url) => /^(https?|about|data|blob):/i.test(url),
      newWindow: (view) => this.openWindow(view),
      alert: async (text) => void (await this.ask('alert', text)),
      // Just undefined means no. The empty string that a confirm is answered with counts as yes.
      confirm: async (text) => (await this.ask('confirm', text)) !== undefined,
      prompt: async (text, value) => (await this.ask('prompt', text, value)) ?? null,
    };
  }

  private ask(kind: ScriptQuestion['kind'], text: string, value = ''): Promise<string | undefined> {
    if (this.disposed) return Promise.resolve(undefined);
    return new Promise((resolve) => {
      const answer = (given: string | undefined) => {
        // An answer counts once, and just while its question is the one shown. A second tap, or
        // the cancel in dispose, finds another value here and does nothing.
        if (this.state.question !== question) return;
        this.set({ question: undefined });
        resolve(given);
      };
      const question: ScriptQuestion = { kind, text, value, answer };
      this.set({ question });
    });
  }

  private fromMenu(method: string, args: unknown): void {
    if (this.disposed) return;
    if (method === 'exit') this.leave();
    if (method === 'reload') void this.reload();
    if (method === 'navigate' && typeof args === 'string') void this.visit(args);
  }

  /** Opens a page of the client over the game, which runs on beneath it. */
  private async visit(page: string): Promise<void> {
    // One page at a time: a second choice in the menu is dropped until the first page has closed.
    if (this.isAway) return;
    this.isAway = true;
    // A waiting question is cancelled, so the script is not held up while the game is covered.
    this.state.question?.answer(undefined);
    tellMenu('hide');
    restoreScreen();
    await navigator.open(navigator.routes.page(page, undefined)).result;
    this.isAway = false;
    // The game may have been left while the page was open. Taking the screen now would undo what
    // dispose gave back.
    if (this.disposed) return;
    this.takeScreen();
    tellMenu('show');
  }

  private takeScreen(): void {
    // The other settings of the bars are kept; just their visibility changes.
    phone.systemBars.value = { ...phone.systemBars.value, visible: false };
    phone.allowOrientations(['portrait', 'landscape']);
  }
}
