/*
 * Supplies the settings page with the cache size and app version, and carries out clearing the
 * cache and checking for updates. Both actions ignore a second call while the first still runs.
 */
import { DeviceService } from '@/core/services/device/device_service';
import { KxService } from '@/core/services/kx_service';
import { Store } from '@/core/state/notifier';
import { ToastService } from '@/kit/toast/toast_service';
import { DialogUtils } from '@/shared/update/dialog_utils';

interface SettingState {
  cacheSize: string;
  version: string;
  checking: boolean;
}

const unknownSize = '未知';

export class SettingController extends Store<SettingState> {
  /**
   * Kept out of the state because no drawing depends on it; the cache size text already shows the
   * progress.
   */
  private clearing = false;

  constructor() {
    super({ cacheSize: '计算中...', version: '', checking: false });
  }

  load(): void {
    void this.measure();
    // Independent of the measuring, so neither waits for the other. If the version cannot be read,
    // it stays empty without a word.
    DeviceService.getAppVersion().then(
      (version) => this.set({ version }),
      () => {},
    );
  }

  private async measure(): Promise<void> {
    this.set({ cacheSize: await KxService.getCacheSzie().catch(() => unknownSize) });
  }

  async clearCache(): Promise<void> {
    if (this.clearing) return;
    this.clearing = true;
    this.set({ cacheSize: '清理中...' });
    const isDone = await KxService.clearCache();
    // Measured again even after a partial failure, which also replaces the progress text. The
    // guard is lifted only afterwards, so a new clearing cannot mix with this measuring.
    await this.measure();
    this.clearing = false;
    if (isDone) ToastService.success('缓存已清理');
    else ToastService.error('部分缓存清理失败，请稍后重试');
  }

  async checkUpdate(): Promise<void> {
    if (this.state.checking) return;
    this.set({ checking: true });
    const found = await DialogUtils.checkUpdate();
    this.set({ checking: false });
    // Just these two results are told here; any other ends without a toast from this method.
    if (found === 'none') ToastService.show('当前已是最新版本');
    if (found === 'failed') ToastService.error('检查更新失败，请稍后重试');
  }
}
