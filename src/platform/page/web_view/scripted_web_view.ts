import type { EmbeddedWebView, WebViewOptions } from '../../contract/web_view';

/** A view without a browser: it remembers what it was asked, and a test plays the page through `events`. */
export class ScriptedWebView implements EmbeddedWebView {
  url = '';
  title = '';
  disposed = false;
  readonly asked: { call: string; value?: string }[] = [];
  readonly handlers = new Map<string, (...values: unknown[]) => unknown>();
  /** What the page answers to a script. */
  evaluates: (script: string) => unknown = () => undefined;

  constructor(readonly events: WebViewOptions) {}

  load(url: string): void {
    this.url = url;
    this.asked.push({ call: 'load', value: url });
  }

  loadHtml(text: string): void {
    this.asked.push({ call: 'loadHtml', value: text });
  }

  reload(): void {
    this.asked.push({ call: 'reload' });
  }

  goBack(): void {
    this.asked.push({ call: 'goBack' });
  }

  async clearCache(): Promise<void> {
    this.asked.push({ call: 'clearCache' });
  }

  async evaluate(script: string): Promise<unknown> {
    this.asked.push({ call: 'evaluate', value: script });
    return this.evaluates(script);
  }

  addHandler(name: string, handler: (...values: unknown[]) => unknown): void {
    this.handlers.set(name, handler);
  }

  dispose(): void {
    this.disposed = true;
  }
}
