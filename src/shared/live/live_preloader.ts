import { ServerConfig } from '@/core/globals/server_config';
import { appLog } from '@/core/utils/log_service';
import { wait } from '@/core/utils/wait';
import type { EmbeddedWebView } from '@/platform/contract/web_view';
import { host } from '@/platform/host';
import '@/platform/page/web_view/web_view';
import { phone } from '@/platform/phone';
import { settings } from '@/platform/settings';

const longestPreload = 10_000;

export function getLiveUserAgent(): string {
  const version = /\d+/.exec(settings().device.osVersion)?.[0] ?? '14';
  return `Mozilla/5.0 (Linux; Android ${version}) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/125.0.0.0 Mobile Safari/537.36`;
}

/** Loads the live application once out of sight, so that its page finds most of it in the cache. */
export class LivePreloader {
  static readonly instance = new LivePreloader();

  private view: EmbeddedWebView | undefined;
  private preload: Promise<boolean> | undefined;
  private complete = (_isThere: boolean) => {};

  /**
   * Resolves with true when the application is there, with false when it could not be had, takes too long or is given
   * up: the signal leaves the line to something else. What has come is kept, and it may be started again.
   */
  startPreload(signal?: AbortSignal): Promise<boolean> {
    if (this.preload || ServerConfig.baseUrl === '') return this.preload ?? Promise.resolve(false);
    const preload = new Promise<boolean>((resolve) => {
      this.complete = resolve;
    });
    this.preload = preload;
    const url = ServerConfig.remoteLiveSdkUrl;
    void warmUp(url);
    setTimeout(this.complete, longestPreload, false);
    let isThere = false;
    const view = phone.createWebView({
      userAgent: getLiveUserAgent(),
      loadStop: () => {
        isThere = true;
        this.complete(true);
      },
      loadError: ({ isPage }) => isPage && this.complete(false),
    });
    this.view = view;
    view.load(url);
    signal?.addEventListener('abort', () => {
      if (isThere || this.view !== view) return;
      this.dispose();
      this.preload = undefined;
    });
    return preload;
  }

  /** Ends the preload for the page that shows the application, which waits for it no longer than this. */
  async finish(longest: number): Promise<void> {
    await Promise.race([this.preload, wait(longest)]);
    this.dispose();
  }

  /** Once there is a page nothing is loaded ahead any more. */
  dispose(): void {
    this.preload ??= Promise.resolve(false);
    this.complete(false);
    this.view?.dispose();
    this.view = undefined;
  }
}

/** The way to the live host is known before anything large takes it. */
async function warmUp(url: string): Promise<void> {
  try {
    const { status } = await host.http.request({ method: 'HEAD', url, timeouts: { connect: 5_000 } });
    appLog(`[LivePreloader] warm up done, status=${status}`);
  } catch (error) {
    appLog(`[LivePreloader] warm up failed: ${error}`);
  }
}
