import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { ChangeNotifier } from '../../state/notifier';

export type NetworkStatus = 'online' | 'offline' | 'unstable';

const checkEvery = 30_000;
const lookupLimit = 5_000;
/** Failed checks in a row that mean more than a hiccup. */
const offlineAfter = 3;

/** Whether the internet can be reached; tells its listeners of every change. */
export class OfflineModeService extends ChangeNotifier {
  static readonly instance = new OfflineModeService();

  private current: NetworkStatus = 'online';
  private failures = 0;
  private timer: ReturnType<typeof setInterval> | undefined;

  get status(): NetworkStatus {
    return this.current;
  }

  /** Checks now and then every half minute. */
  async init(): Promise<void> {
    clearInterval(this.timer);
    this.timer = setInterval(() => void this.recheckStatus(), checkEvery);
    await this.recheckStatus();
  }

  /** Checks at once. */
  async recheckStatus(): Promise<void> {
    const isReachable = await reachesAny(settings().probes.offline);
    this.failures = isReachable ? 0 : this.failures + 1;
    const status = isReachable ? 'online' : this.failures < offlineAfter ? 'unstable' : 'offline';
    if (status === this.current) return;
    this.current = status;
    this.notify();
  }
}

async function reachesAny(names: readonly string[]): Promise<boolean> {
  for (const name of names) {
    try {
      if ((await host.resolver.lookup(name, lookupLimit)).length > 0) return true;
    } catch {
      // The next name may be known.
    }
  }
  return false;
}
