import type { GuestAnswer, GuestQuestion } from '../../contract/guests';
import type { EmbeddedWebView, WebViewOptions } from '../../contract/web_view';
import type { ClientMessage, GuestMessage } from '../../guest/messages';
import { host } from '../../host';
import type { TypedField } from '../phone';
import { type Asked, answerQuestions } from './answer_questions';
import { park, place } from './frames';
import { Restraint } from './restraint';
import { WayBack } from './way_back';

/** How long a page may take to run a script of the client. */
const answerLimit = 10_000;
/** A page without our script, such as a picture, says nothing of itself. */
const silence = 500;

type Heard<K extends GuestMessage['kind']> = Extract<GuestMessage, { kind: K }>;
type Source = { url: string } | { html: string };

/** What the phone does for a view whose owner leaves it to the system. */
interface WebViewSystem extends Required<Pick<WebViewOptions, 'alert' | 'confirm' | 'prompt'>> {
  /** Whether a back gesture inside of the page leads out of it. */
  canPop(): boolean;
  /** A field of the page wants the keyboard. */
  typeInto(field: TypedField): void;
  stopTyping(field: TypedField): void;
}

/** A foreign page in a frame, reached by way of the host. */
export class BrowserWebView implements EmbeddedWebView, Asked {
  readonly id = crypto.randomUUID();
  url = '';
  title = '';
  private frame = this.makeFrame();
  private readonly handlers = new Map<string, (...values: unknown[]) => unknown>();
  /** A question of its script is before the person. */
  private isAsking = false;
  /** How many of them were answered. */
  private answered = 0;
  private readonly results = new Map<number, { resolve: (value: unknown) => void; reject: (error: Error) => void }>();
  private readonly windows = new Map<string, BrowserWebView>();
  /** The addresses below "localhost" under which the pages of this view may appear. */
  private readonly origins = new Set<string>();
  /** The one whose pages may call handlers. */
  private trusted = '';
  private source: Source = { url: '' };
  private readonly wayBack = new WayBack((leadsAnywhere) => this.options.ways?.(leadsAnywhere));
  /** The page from which a link leads on, for as long as nothing has come in its place. */
  private left: { url: string; source: Source; isStep: boolean } | undefined;
  private port: MessagePort | undefined;
  private loads = 0;
  private calls = 0;
  private shown = 0;
  private underWay = false;
  /** The person did not want to go on with this page. */
  private isLeft = false;
  private typed: TypedField | undefined;
  private quiet: ReturnType<typeof setTimeout> | undefined;
  private disposed = false;

  constructor(
    private options: WebViewOptions,
    private readonly system: WebViewSystem,
    private readonly restraint = new Restraint(),
  ) {
    window.addEventListener('message', this.onHello);
    answerQuestions.add(this);
    park(this.frame);
  }

  private makeFrame(): HTMLIFrameElement {
    const frame = document.createElement('iframe');
    frame.name = this.id;
    frame.title = '网页';
    frame.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-forms allow-pointer-lock');
    frame.allow = 'autoplay; fullscreen';
    frame.referrerPolicy = 'no-referrer';
    frame.style.cssText = 'display:block;width:100%;height:100%;border:0;background:transparent';
    frame.onload = () => this.onFrameLoad();
    return frame;
  }

  // ---------- What the owner asks ----------

  load(url: string): void {
    this.wayBack.clear();
    void this.open({ url }, true);
  }

  loadHtml(text: string): void {
    this.wayBack.clear();
    void this.open({ html: text }, true);
  }

  reload(): void {
    void this.open(this.source, false);
  }

  goBack(): void {
    if (this.wayBack.hasSteps) void this.evaluate('history.back()').catch(() => {});
    else this.returnToFormer();
  }

  async clearCache(): Promise<void> {
    for (const origin of this.origins) await host.guests.clearCache(origin);
  }

  evaluate(script: string): Promise<unknown> {
    return new Promise((resolve, reject) => {
      if (!this.port) throw new Error('There is no page');
      const id = ++this.calls;
      let timer: ReturnType<typeof setTimeout>;
      const limit = () => {
        const { answered } = this;
        timer = setTimeout(() => {
          // Its script waits for the person, who may take their time, and has all of its own after that.
          if (this.isAsking || answered !== this.answered) limit();
          else end(() => reject(new Error('The page does not answer')));
        }, answerLimit);
      };
      limit();
      const end = (settle: () => void) => {
        clearTimeout(timer);
        this.results.delete(id);
        settle();
      };
      this.results.set(id, {
        resolve: (value) => end(() => resolve(value)),
        reject: (error) => end(() => reject(error)),
      });
      this.post({ kind: 'evaluate', id, script });
    });
  }

  addHandler(name: string, handler: (...values: unknown[]) => unknown): void {
    this.handlers.set(name, handler);
  }

  dispose(): void {
    if (this.disposed) return;
    this.disposed = true;
    clearTimeout(this.quiet);
    window.removeEventListener('message', this.onHello);
    answerQuestions.remove(this);
    this.leavePage();
    park(this.frame);
    // The tap that closed the page may still be on its way back from there.
    setTimeout(() => this.frame.remove(), 50);
  }

  /** Shows the page inside of the element; answers what takes it away again, still running. */
  showIn(element: HTMLElement): () => void {
    if (this.disposed) return () => {};
    place(this.frame, element);
    return () => {
      if (!this.disposed && this.frame.parentElement === element) park(this.frame);
    };
  }

  /** A host that was started anew knows nothing of this page yet. */
  async rejoin(): Promise<void> {
    await this.admit(this.source).catch(() => {});
  }

  private admit(source: Source): Promise<string> {
    return host.guests.admit(source, { userAgent: this.options.userAgent, view: this.id });
  }

  // ---------- Loading ----------

  private async open(source: Source, own: boolean): Promise<void> {
    const load = ++this.loads;
    this.isLeft = false;
    this.source = source;
    this.begin('url' in source ? source.url : 'about:blank');
    try {
      const address = await this.admit(source);
      if (load !== this.loads || this.disposed) return;
      const { origin } = new URL(address);
      if (own) this.trusted = origin;
      this.go(address);
    } catch (error) {
      if (load !== this.loads || this.disposed) return;
      const text = (error as { kind?: string }).kind === 'refused' ? 'ERR_INVALID_URL' : 'ERR_CONNECTION_REFUSED';
      this.options.loadError?.({ text, url: this.url, isPage: true });
    }
  }

  /** Goes where the page itself wants to; the tap that asked for it may still be on its way back from there. */
  private leaveFor(url: string): void {
    setTimeout(() => void this.open({ url }, false), 50);
  }

  private begin(url: string): void {
    this.url = url;
    this.underWay = true;
    this.shown = 0;
    this.options.loadStart?.(url);
    this.report(10);
  }

  private report(percent: number): void {
    if (percent <= this.shown) return;
    this.shown = percent;
    this.options.progress?.(percent);
  }

  private go(address: string): void {
    this.origins.add(new URL(address).origin);
    this.leavePage();
    // A new frame has no steps of its own in the browser's history, and does not wait for a page that hangs.
    const frame = this.makeFrame();
    frame.src = address;
    this.frame.replaceWith(frame);
    this.frame = frame;
  }

  private leavePage(): void {
    this.port?.close();
    this.port = undefined;
    this.left = undefined;
    if (this.wayBack.hasSteps) this.wayBack.step(0);
    this.type(undefined);
    for (const { reject } of [...this.results.values()]) reject(new Error('The page is gone'));
  }

  private type(keys: TypedField['keys'] | undefined): void {
    if (this.typed) this.system.stopTyping(this.typed);
    this.typed = keys && { keys, press: (key) => this.post({ kind: 'key', key }) };
    if (this.typed) this.system.typeInto(this.typed);
    this.frame.toggleAttribute('data-typed', keys !== undefined);
  }

  private onFrameLoad(): void {
    if (this.port || !this.frame.src) return;
    this.quiet = setTimeout(() => {
      if (this.port) return;
      this.report(100);
      this.options.loadStop?.(this.url);
    }, silence);
  }

  /** A page that came under one of our addresses hands over its end of the wire. */
  private readonly onHello = (event: MessageEvent) => {
    if (event.source !== this.frame.contentWindow || !this.origins.has(event.origin) || event.data?.guest !== this.id)
      return;
    clearTimeout(this.quiet);
    this.leavePage();
    const port = event.ports[0]!;
    this.port = port;
    port.onmessage = ({ data }: MessageEvent<GuestMessage>) => {
      if (this.port === port) this.receive(data, event.origin === this.trusted);
    };
  };

  private post(message: ClientMessage): void {
    this.port?.postMessage(message);
  }

  private receive(message: GuestMessage, trusted: boolean): void {
    (this.heard[message.kind] as (message: GuestMessage, trusted: boolean) => void)(message, trusted);
  }

  private readonly heard: { [K in GuestMessage['kind']]: (message: Heard<K>, trusted: boolean) => void } = {
    start: ({ url, error, status }) => {
      // Nobody told us of a page that loaded itself again.
      if (this.underWay) this.url = url;
      else this.begin(url);
      this.underWay = false;
      if (error) this.options.loadError?.({ text: error, url, isPage: true });
      else if (status) this.options.httpError?.({ status, url });
    },
    progress: ({ percent }) => this.report(percent),
    stop: ({ url }) => this.options.loadStop?.(url),
    missing: ({ url }) => this.options.loadError?.({ text: 'ERR_FAILED', url, isPage: false }),
    console: ({ level, text }) => this.options.console?.({ level, text }),
    title: ({ title }) => {
      this.title = title;
      this.options.title?.(title);
    },
    call: (message, trusted) => void this.call(message, trusted),
    result: ({ id, value, error }) => {
      if (error === undefined) this.results.get(id)?.resolve(value);
      else this.results.get(id)?.reject(new Error(error));
    },
    // The frame had the focus, so the window did not hear the key. A page that makes keys up closes itself at most.
    back: () => {
      if (this.system.canPop() && !this.frame.closest('[inert]'))
        window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }));
    },
    field: ({ keys }) => {
      if (!keys || document.activeElement === this.frame) this.type(keys);
    },
    file: ({ url }) => this.options.file?.(url, false),
    steps: ({ count }) => this.wayBack.step(count),
    previous: () => this.returnToFormer(),
    close: () => this.options.closeWindow?.(),
    window: ({ id, url }) => {
      const opened = this.windows.get(id);
      if (url) opened?.load(url);
      else opened?.options.closeWindow?.();
    },
  };

  private async call(message: Heard<'call'>, trusted: boolean): Promise<void> {
    const { id, name, values } = message;
    const handler = trusted ? this.handlers.get(name) : undefined;
    try {
      if (!handler) throw new Error(`There is no handler ${name}`);
      this.post({ kind: 'result', id, value: await handler(...values) });
    } catch (error) {
      this.post({ kind: 'result', id, error: error instanceof Error ? error.message : String(error) });
    }
  }

  // ---------- What the page's script waits for ----------

  async answer({ kind, text, value }: GuestQuestion): Promise<GuestAnswer> {
    if (this.disposed) return null;
    // Its script is on its way out, and would only ask again.
    if (this.isLeft) return new Promise(() => {});
    const { options, system } = this;
    const ask = async (question: () => Promise<GuestAnswer>) => {
      this.isAsking = true;
      try {
        return await this.restraint.ask(question, () => this.mayStay());
      } finally {
        this.isAsking = false;
        this.answered++;
      }
    };
    switch (kind) {
      case 'alert':
        return ask(async () => {
          await (options.alert ?? system.alert)(text);
          return true;
        });
      case 'confirm':
        return ask(() => (options.confirm ?? system.confirm)(text));
      case 'prompt':
        return ask(() => (options.prompt ?? system.prompt)(text, value));
      case 'open':
        return this.openWindow(text);
      case 'navigate':
        return this.follow(text, value === 'push');
      case 'file':
        return this.stayFor(text);
    }
  }

  /** A page that asks without an end is left, unless the person wants to stay. */
  private async mayStay(): Promise<boolean> {
    if (await this.system.confirm('这个网页接连弹出对话框，要继续停留吗？')) return true;
    this.isLeft = true;
    this.loads++;
    this.leavePage();
    const frame = this.makeFrame();
    this.frame.replaceWith(frame);
    this.frame = frame;
    this.options.loadError?.({ text: 'ERR_ABORTED', url: this.url, isPage: true });
    this.options.closeWindow?.();
    return false;
  }

  private async follow(url: string, isStep: boolean): Promise<string | null> {
    if (!this.maySee(url)) return null;
    const address = await this.admit({ url });
    this.loads++;
    this.left = { url: this.url, source: this.source, isStep };
    if (isStep) this.remember();
    this.source = { url };
    this.origins.add(new URL(address).origin);
    this.begin(url);
    return address;
  }

  /** Anything else than a page of the web has no place in a frame. */
  private maySee(url: string): boolean {
    const isWeb = /^https?:/i.test(url);
    if (!isWeb && !url.startsWith('about:') && !this.restraint.allows('outside')) return false;
    return this.options.navigation?.(url) !== false && isWeb;
  }

  private remember(): void {
    if ('url' in this.source) this.wayBack.leave(this.url);
  }

  private returnToFormer(): void {
    const former = this.wayBack.take();
    if (former) this.leaveFor(former);
  }

  /** Where a page was to come there is a file: the page that led to it is still there. */
  private stayFor(url: string): null {
    this.report(100);
    const { left } = this;
    // Some engines don't tell where a page wants to go: it is still there all the same.
    const isFirst = !this.port && !this.wayBack.hasPages;
    if (left) {
      Object.assign(this, { url: left.url, source: left.source, underWay: false, left: undefined });
      if (left.isStep) this.wayBack.take();
    } else if (!this.port) this.returnToFormer();
    this.options.file?.(url, isFirst);
    return null;
  }

  private openWindow(url: string): string | null {
    if (!this.restraint.allows('window')) return null;
    if (!this.options.newWindow) {
      if (this.maySee(url)) {
        this.remember();
        this.leaveFor(url);
      }
      return null;
    }
    const opened = new BrowserWebView({}, this.system, this.restraint);
    const events = this.options.newWindow(opened);
    if (!events) {
      opened.dispose();
      return null;
    }
    opened.options = events;
    this.windows.set(opened.id, opened);
    if (url !== 'about:blank') opened.load(url);
    return opened.id;
  }
}
