import { Environment, ServerConfig } from '@/core/globals/server_config';
import { appLog } from '@/core/utils/log_service';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';
import { FormatUtils } from '../utils/format_utils';

const environmentKey = 'app_environment';
const addressKey = 'local_ip_server';

/** What the start remembers of a server; it would lead back to the one before the switch. */
export const startupCacheKeys = [
  'startup_last_server',
  'startup_server_cache_time',
  'startup_server_settings',
  'startup_config_cache',
  'startup_config_cache_time',
  'startup_config_settings',
];

/** Names the settings by which servers are found: what was remembered under others leads to another service. */
export const discoverySettings = (): string => FormatUtils.generateMD5(JSON.stringify(settings().discovery));

const names: Record<number, string> = {
  [Environment.production]: '正式环境',
  [Environment.direct]: 'IP直连',
  [Environment.test]: '测试环境',
};

/** A damaged address would keep the client from starting. */
const namesServer = (address: string) => URL.canParse(/^https?:\/\//.test(address) ? address : `http://${address}`);

/** Which servers the client talks to. A switch is stored at once and counts from the next start. */
export const EnvConfigService = {
  get currentEnvName(): string {
    return names[ServerConfig.currentEnv] ?? '未知';
  },

  getServerList(): readonly string[] {
    switch (ServerConfig.currentEnv) {
      case Environment.direct:
        return [ServerConfig.localIpServer];
      case Environment.test:
        return ServerConfig.testServerList;
      default:
        return ServerConfig.prodServerList;
    }
  },

  /** Applies what was stored; a store that fails leaves everything as it is. */
  async loadEnvConfig(): Promise<void> {
    try {
      const [environment, address] = await Promise.all([
        host.preferences.get(environmentKey),
        host.preferences.get(addressKey),
      ]);
      if (Number.isInteger(environment)) ServerConfig.currentEnv = environment as number;
      if (typeof address === 'string' && namesServer(address)) ServerConfig.localIpServer = address;
      appLog(`[EnvConfig] 最终环境: ${EnvConfigService.currentEnvName}`);
    } catch (error) {
      appLog(`[EnvConfig] 加载环境配置失败: ${error}`);
    }
  },

  switchToProduction: (): Promise<boolean> => switchTo(Environment.production),
  switchToTest: (): Promise<boolean> => switchTo(Environment.test),
  switchToLocalIp(address: string): Promise<boolean> {
    if (address !== '') ServerConfig.localIpServer = address;
    return switchTo(Environment.direct);
  },
};

async function switchTo(environment: number): Promise<boolean> {
  ServerConfig.currentEnv = environment;
  const saved = await save().catch((error) => {
    appLog(`[EnvConfig] 保存环境配置失败: ${error}`);
    return false;
  });
  appLog(`[EnvConfig] 切换到${EnvConfigService.currentEnvName}: ${saved ? '成功' : '失败'}`);
  return saved;
}

async function save(): Promise<boolean> {
  const { preferences } = host;
  await preferences.set(environmentKey, ServerConfig.currentEnv);
  await preferences.set(addressKey, ServerConfig.localIpServer);
  if ((await preferences.get(environmentKey)) !== ServerConfig.currentEnv) return false;
  await preferences.remove(...startupCacheKeys).catch((error) => appLog(`[EnvConfig] 清除缓存失败: ${error}`));
  return true;
}
