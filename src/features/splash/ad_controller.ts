import type { Entry } from '@/core/router/navigator';
import { AdStatisticsService } from '@/core/services/advertising/ad_statistics_service';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { parseOutsideLink } from '@/core/utils/outside_link';
import type { SplashAd } from '@/domain/models/ad';
import { openOutside } from '@/kit/web/open_outside';

interface AdArguments {
  splashAd: SplashAd;
  imageBytes: Uint8Array;
}

const position = '开屏广告';
const second = 1000;

/** Counts down and leads on to the home shell, once. */
export class AdController extends Store<{ countdown: number }> {
  private readonly ad: SplashAd | undefined;
  private followed = false;
  private left = false;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly entry: Entry,
    args: Partial<AdArguments> | undefined,
  ) {
    super({ countdown: 5 });
    if (args?.imageBytes) this.ad = args.splashAd;
  }

  start(): void {
    if (!this.ad) {
      this.leave();
      return;
    }
    void AdStatisticsService.reportView(this.ad.id, position);
    // The picture has a second of its own before the first one counts.
    this.timer = setTimeout(() => this.count(), second);
  }

  /** The person wants to see what is advertised. */
  async follow(): Promise<void> {
    if (!this.ad || this.left || this.followed) return;
    this.followed = true;
    const { id, target_url } = this.ad;
    appLog(`广告跳转链接：${target_url}`);
    void AdStatisticsService.reportClick(id, position);
    if (!parseOutsideLink(target_url)) return this.leave(this.ad);
    await openOutside(target_url);
    this.leave();
  }

  /** With an advertisement, the home shell opens the page that it names. */
  leave(splashAd?: SplashAd): void {
    if (this.left) return;
    this.left = true;
    clearTimeout(this.timer);
    if (this.entry.isOpen) this.entry.replace('/index', splashAd && { splashAd });
  }

  override dispose(): void {
    clearTimeout(this.timer);
    super.dispose();
  }

  private count(): void {
    this.timer = setTimeout(() => {
      const countdown = this.state.countdown - 1;
      if (countdown === 0) return this.leave();
      this.set({ countdown });
      this.count();
    }, second);
  }
}
