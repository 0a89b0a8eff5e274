/** What happens in an embedded page. Every part may be left out. */
export interface WebViewEvents {
  loadStart?(url: string): void;
  /** 0 to 100. */
  progress?(percent: number): void;
  loadStop?(url: string): void;
  /** `text` is the engine's name for it, such as "ERR_CONNECTION_TIMED_OUT"; `isPage` is false for a picture or script. */
  loadError?(error: { text: string; url: string; isPage: boolean }): void;
  httpError?(error: { status: number; url: string }): void;
  console?(message: { level: 'debug' | 'info' | 'warn' | 'error'; text: string }): void;
  title?(title: string): void;
  /** Whether `goBack` leads anywhere has changed. */
  ways?(canGoBack: boolean): void;
  /** A link leads to a file that no page can show; `isFirst` when there is no page that stays. */
  file?(url: string, isFirst: boolean): void;
  /** Asked before the page goes to another address; false keeps it where it is. */
  navigation?(url: string): boolean;
  /**
   * The page opened a window, which the given view shows. Answers what to do with its events; undefined refuses it.
   * Without this the address takes the place of the page.
   */
  newWindow?(window: EmbeddedWebView): WebViewEvents | undefined;
  /** The window was closed by its own page or by the one that opened it. */
  closeWindow?(): void;
  /** The page's script waits until the promise resolves. Without these three the phone asks by itself. */
  alert?(message: string): Promise<void>;
  confirm?(message: string): Promise<boolean>;
  prompt?(message: string, value: string): Promise<string | null>;
}

export interface WebViewOptions extends WebViewEvents {
  /** Sent and shown to the page in place of the engine's own. */
  userAgent?: string;
}

/**
 * A foreign page inside the client. It lives from its first `load` until `dispose`, also while nothing shows it,
 * and keeps running when it is shown elsewhere. `WebView` shows it.
 */
export interface EmbeddedWebView {
  readonly url: string;
  readonly title: string;
  /** An `http` or `https` address. */
  load(url: string): void;
  loadHtml(text: string): void;
  reload(): void;
  /** To the page, or the step inside of it, from which a link led here. */
  goBack(): void;
  /** The next load asks the network for everything again. */
  clearCache(): Promise<void>;
  /** Resolves with the value of the last expression; fails when the page does not answer. */
  evaluate(script: string): Promise<unknown>;
  /**
   * Answers `lumacast.callHandler(name, …values)` of the page. Only pages of the site that the client itself
   * loaded are heard, not those to which a link led from there.
   */
  addHandler(name: string, handler: (...values: unknown[]) => unknown): void;
  dispose(): void;
}
