import { ServerConfig } from '@/core/globals/server_config';
import { appLog } from '@/core/utils/log_service';
import type { ContentServers } from '@/platform/contract/streams';
import { host } from '@/platform/host';
import { settings } from '@/platform/settings';

/** Pictures, playlists and segments. */
export type DeliveryRole = 'res_server' | 'm3_server' | 'ts_server';

const checkLimit = 5_000;
const checkedFor = 300_000;

const checks = new Map<string, { isHealthy: Promise<boolean>; at: number }>();
/** The backup in use; -1 while the configured hosts are. */
let activeIndex = -1;

const backups = (): readonly string[] => [settings().delivery.backup];
const log = (text: string) => appLog(`[CDN] ${text}`);

/** Chooses the hosts that content comes from: the configured ones, or a backup for all of it while they are down. */
export const CDNService = {
  /** The address that paths of this kind are appended to. */
  getActive: (role: DeliveryRole): string => backups()[activeIndex] || ServerConfig.appConfig[role],

  /** Everybody who gives content of this kind, the preferred one first. */
  hosts: (role: DeliveryRole): string[] =>
    [...new Set([CDNService.getActive(role), ServerConfig.appConfig[role], ...backups()])].filter(Boolean),

  contentServers: (): ContentServers => ({
    playlists: CDNService.hosts('m3_server'),
    segments: CDNService.hosts('ts_server'),
  }),

  /** The same thing at the backup; undefined for what does not come from the resource host. */
  backupOf(address: string): string | undefined {
    const { res_server } = ServerConfig.appConfig;
    const [backup] = backups();
    return res_server !== '' && backup && address.startsWith(res_server)
      ? backup + address.slice(res_server.length)
      : undefined;
  },

  /**
   * Asked beside what is fetched: it decides where the next things come from. False when no host answers; the choice
   * then stays as it is.
   */
  async ensureAvailable(): Promise<boolean> {
    const { res_server, m3_server, ts_server } = ServerConfig.appConfig;
    const main = [...new Set([res_server, m3_server, ts_server])];
    const answers = await Promise.all(main.map(CDNService.testConnection));
    if (!answers.includes(false)) {
      if (activeIndex !== -1) log('主CDN已恢复可用，切换回主CDN');
      activeIndex = -1;
      return true;
    }
    log(`主CDN不可用: ${main}，尝试备用CDN...`);
    for (const [index, address] of backups().entries()) {
      if (!(await CDNService.testConnection(address))) continue;
      activeIndex = index;
      log(`切换到备用CDN[${index}]: ${address}`);
      return true;
    }
    log('警告: 所有CDN都不可用！');
    return false;
  },

  /** Whether a host answers at all; asked once in five minutes. */
  testConnection(address: string): Promise<boolean> {
    if (address === '') return Promise.resolve(false);
    const known = checks.get(address);
    // A clock that was set back makes it old, too.
    if (known && Math.abs(Date.now() - known.at) < checkedFor) return known.isHealthy;
    const isHealthy = answers(address);
    checks.set(address, { isHealthy, at: Date.now() });
    return isHealthy;
  },

  /** Passes the host over for the next five minutes. */
  markUnavailable(address: string): void {
    checks.set(address, { isHealthy: Promise.resolve(false), at: Date.now() });
  },
};

async function answers(address: string): Promise<boolean> {
  const isHealthy = await answersWell(address);
  log(`CDN健康检查: ${address} -> ${isHealthy ? '可用' : '不可用'}`);
  return isHealthy;
}

async function answersWell(address: string): Promise<boolean> {
  try {
    const { status } = await host.http.request({
      method: 'HEAD',
      url: address.endsWith('/') ? address : `${address}/`,
      timeouts: { connect: checkLimit, receive: checkLimit },
    });
    return status < 500;
  } catch {
    return false;
  }
}
