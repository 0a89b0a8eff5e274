import { ServerConfig } from '@/core/globals/server_config';
import { KxService, versionValue } from '@/core/services/kx_service';
import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import { KxDialog } from './kx_dialog';
import { runWithLoading } from './loading_dialog';

const noVersion = '0.0.0';
/** It becomes part of an address and of a file's name. */
const versionPattern = /^[\w.-]+$/;

export const DialogUtils = {
  /** Blocks until the work calls `close`; the back gesture does not. */
  showLoading(load: (close: () => void) => void, text: string): void {
    void runWithLoading(text, () => new Promise<void>((close) => load(close)));
  },

  /** Offers a newer version when there is one; answers what the check found. */
  async checkUpdate(): ReturnType<typeof KxService.checkUpdate> {
    const found = await KxService.checkUpdate();
    if (found === 'newer') this.showUpdate().catch((error: unknown) => appLog(`更新提示无法打开: ${error}`));
    return found;
  },

  /** Offers the version that the configuration names; the person cannot go on without it. */
  async showUpdate(): Promise<void> {
    const version = versionValue('version_number') ?? noVersion;
    if (version === noVersion || !versionPattern.test(version))
      return appLog('[Dialog] 版本配置获取失败，跳过更新检查');
    const { packageName } = await host.system.information();
    const address = `${ServerConfig.appConfig.update_server}/build/${packageName.split('.')[1] ?? ''}/${version}/update_0.apk`;
    const { UpdateDialog } = await import('../update/update_dialog');
    UpdateDialog.show({ log: versionValue('version_log') ?? '', version, address });
  },

  showNXpayDialog(topUp: () => void, openWallet: () => void): void {
    void KxDialog.showCustomDialog(openWallet, {
      text: '使用NX钱包充值当前金额或前往NX钱包',
      cancel: '确定充值',
      cancelCallBack: topUp,
      yes: '前往NX钱包',
    });
  },
};
