import { readFileSync } from 'node:fs';
import type { Browser, CDPSession } from '@playwright/test';

/**
 * A page that nobody inspects. The inspector of an ordinary one keeps what the network brought in the page's own
 * memory, which then grows whatever the page does.
 */
export class UnwatchedPage {
  private sent = 0;
  private readonly waiting = new Map<number, (answer: Answer) => void>();

  private constructor(
    private readonly browser: CDPSession,
    private readonly sessionId: string,
  ) {
    browser.on('Target.receivedMessageFromTarget', ({ message }) => {
      const { id, ...answer } = JSON.parse(message);
      this.waiting.get(id)?.(answer);
      this.waiting.delete(id);
    });
  }

  static async open(browser: Browser, url: string): Promise<UnwatchedPage> {
    const session = await browser.newBrowserCDPSession();
    const { browserContextId } = await session.send('Target.createBrowserContext');
    const { targetId } = await session.send('Target.createTarget', { url, browserContextId, width: 393, height: 852 });
    const { sessionId } = await session.send('Target.attachToTarget', { targetId, flatten: false });
    const page = new UnwatchedPage(session, sessionId);
    await page.send('Runtime.runIfWaitingForDebugger');
    return page;
  }

  /** Runs a function in the page; it sees nothing of the test but its argument. */
  async run<Value, Result>(work: (value: Value) => Result, value: Value): Promise<Awaited<Result>> {
    const expression = `(${work})(${JSON.stringify(value)})`;
    const { result, error } = await this.send('Runtime.evaluate', {
      expression,
      awaitPromise: true,
      returnByValue: true,
    });
    const failure = error?.message ?? result?.exceptionDetails?.exception?.description;
    if (failure) throw new Error(failure);
    return result!.result!.value as Awaited<Result>;
  }

  resize(width: number, height: number): Promise<unknown> {
    return this.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor: 1, mobile: false });
  }

  /** Megabytes that the page's process has for itself, once what is no longer used has been cleared away. */
  async memory(): Promise<number> {
    await this.send('HeapProfiler.collectGarbage');
    const { processInfo } = await this.browser.send('SystemInfo.getProcessInfo');
    const sizes = processInfo
      .filter(({ type }) => type === 'renderer')
      .map(({ id }) => Number(/^RssAnon:\s+(\d+)/m.exec(readFileSync(`/proc/${id}/status`, 'utf8'))?.[1]) / 1024);
    return Math.max(...sizes);
  }

  private send(method: string, params = {}): Promise<Answer> {
    const id = ++this.sent;
    return new Promise((resolve, reject) => {
      this.waiting.set(id, resolve);
      const message = JSON.stringify({ id, method, params });
      this.browser.send('Target.sendMessageToTarget', { sessionId: this.sessionId, message }).catch(reject);
    });
  }
}

interface Answer {
  result?: { result?: { value?: unknown }; exceptionDetails?: { exception?: { description?: string } } };
  error?: { message: string };
}
