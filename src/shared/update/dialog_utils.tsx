import { ServerConfig } from '@/core/globals/server_config';
import { KxService, versionValue } from '@/core/services/kx_service';
import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';

const noVersion = '0.0.0';
/** It becomes part of an address and of a file's name. */
const versionPattern = /^[\w.-]+$/;

export const DialogUtils = {
  /** Offers a newer version when there is one; answers what the check found. */
  async checkUpdate(freshFor = 0): ReturnType<typeof KxService.checkUpdate> {
    const found = await KxService.checkUpdate(freshFor);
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
    const { UpdateDialog } = await import('./update_dialog');
    UpdateDialog.show({ log: versionValue('version_log') ?? '', version, address });
  },
};
