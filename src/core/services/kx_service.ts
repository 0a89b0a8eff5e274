import { AppConfig } from '@/domain/models/app_config';
import { isObject, looseInt, parseInteger } from '@/domain/parse';
import { host } from '@/platform/host';
import { CryptAvatarCacheManager } from '../foundation/picture_loader';
import { ServerConfig } from '../globals/server_config';
import { navigator } from '../router/navigator';
import { FormatUtils } from '../utils/format_utils';
import { appLog } from '../utils/log_service';
import { OtherAPI } from './api/api_other';

const cache = '/temporary';

/** Something still works with it: downloads on their way, and what was picked on a page that is open. */
const isInUse = ({ path }: { path: string }): boolean => /^\/temporary\/(hls_|download_task_|picked$)/.test(path);

/** The value of an entry of the configuration's version list. */
export const versionValue = (key: string): string | undefined =>
  ServerConfig.appConfig.version.find((entry) => entry.key === key)?.value;

/** -1, 0 or 1; parts that are missing or no numbers count as 0. */
export function compareVersions(a: string, b: string): number {
  const [one, other] = [a, b].map((version) => version.split('.').map((part) => parseInteger(part) ?? 0));
  for (let place = 0; place < Math.max(one!.length, other!.length); place++) {
    const difference = (one![place] ?? 0) - (other![place] ?? 0);
    if (difference !== 0) return Math.sign(difference);
  }
  return 0;
}

export const KxService = {
  /** The picture of a splash advertisement; undefined when it cannot be had. */
  async downloadSplash(address: string): Promise<Uint8Array | undefined> {
    try {
      const file = await CryptAvatarCacheManager.getSingleFile(address);
      const bytes = await host.files.read(file);
      appLog(`成功下载启动屏广告到：${file}`);
      return bytes;
    } catch (error) {
      appLog(`启动屏广告：${address} 下载失败，${error}`);
      return undefined;
    }
  },

  /**
   * Whether there is a newer version. The configuration is fresh afterwards, unless the check failed; one that came
   * less than `freshFor` milliseconds ago will do.
   */
  async checkUpdate(freshFor = 0): Promise<'newer' | 'none' | 'failed'> {
    if (ServerConfig.verifyingMode) return 'none';
    try {
      if (Math.abs(Date.now() - ServerConfig.configuredAt) >= freshFor) {
        const { code, data } = await OtherAPI.getConfig();
        if ((looseInt(code) ?? 0) !== 1 || !isObject(data)) return 'failed';
        const { ads, video_header_ads, short_video_ads } = ServerConfig.appConfig;
        const fresh = AppConfig.fromJson(data);
        ServerConfig.appConfig = { ...fresh, ads, video_header_ads, short_video_ads };
        ServerConfig.configuredAt = Date.now();
      }
      const offered = versionValue('version_number');
      const own = ServerConfig.appVersion;
      const isNewer = offered !== undefined && own !== '0.0.0' && compareVersions(own, offered) < 0;
      return isNewer ? 'newer' : 'none';
    } catch (error) {
      appLog(`版本检查错误: ${error}`);
      return 'failed';
    }
  },

  async getCacheSzie(): Promise<string> {
    if (!(await host.files.stat(cache))) return '0KB';
    return FormatUtils.formatFileSize(await host.files.size(cache));
  },

  /** Empties the cache; files in use stay. False when something else could not be removed. */
  async clearCache(): Promise<boolean> {
    try {
      for (const file of await host.files.list(cache)) if (!isInUse(file)) await host.files.remove(file.path);
      return true;
    } catch (error) {
      appLog(`缓存文件删除失败：${error}`);
      return false;
    }
  },

  /** Light icons in the status bar, for as long as the page on top is there. */
  setAppBarLight(): void {
    if (navigator.topPage) navigator.topPage.barIcons.value = 'light';
  },
};
