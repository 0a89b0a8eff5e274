import { Environment, ServerConfig } from '@/core/globals/server_config';
import { askTwice } from '@/core/network/ask_twice';
import { httpClientGlobal } from '@/core/network/http_client';
import { discoverySettings, EnvConfigService } from '@/core/services/env_config_service';
import { LocalStorage } from '@/core/storage/local_storage';
import { appLog } from '@/core/utils/log_service';
import { AESByteUtils } from './aes_byte_utils';
import { DnsResolve } from './dns_resolve';

const serverKey = 'startup_last_server';
const serverTimeKey = 'startup_server_cache_time';
const serverSettingsKey = 'startup_server_settings';
const rememberedFor = 30 * 60_000;
const patience = 1_500;
const lookupLimit = 3_000;
const discoveryLimit = 5_000;
const raceLimit = 15_000;

/** Told of every stage of the start by its name. */
type Milestone = (name: string) => void;

const isLocalAddress = (name: string) => /^\d{1,3}(\.\d{1,3}){3}$/.test(name) || name === 'localhost';

/** The address of a server: names are reached safely in production, numbers always as they are. */
export function buildServerBaseUrl(server: string): string {
  const text = server.trim().replace(/\/+$/, '');
  if (/^https?:\/\//.test(text)) return text;
  const isSafe =
    ServerConfig.currentEnv === Environment.production && !isLocalAddress(text.split(':')[0]!.toLowerCase());
  return `${isSafe ? 'https' : 'http'}://${text}`;
}

const after = <T>(milliseconds: number, value: T): Promise<T> =>
  new Promise((resolve) => setTimeout(resolve, milliseconds, value));

/** Asks a server whether it is well, at the address where it would be used. */
function isHealthy(server: string, path = '/status', seconds = 8): Promise<boolean> {
  const timeouts = { send: seconds * 1000, receive: seconds * 1000 };
  const request = { url: buildServerBaseUrl(server) + path, timeouts, maxRetries: 0 };
  const ask = () =>
    httpClientGlobal.request(request).then(
      ({ status }) => status === 200,
      () => false,
    );
  return askTwice(ask, (isWell) => isWell);
}

/** The server of the last half hour or one still in use, when it was found by the present settings. */
async function rememberedServer(isInUse: boolean): Promise<string | null> {
  try {
    const keys = [serverKey, serverTimeKey, serverSettingsKey];
    const [server, time, settings] = await Promise.all(keys.map((key) => LocalStorage.get(key)));
    // The clock may have been set back meanwhile.
    const isRecent = isInUse || Math.abs(Date.now() - (Number(time) || 0)) <= rememberedFor;
    return server && isRecent && settings === discoverySettings() ? server : null;
  } catch {
    return null;
  }
}

async function rememberServer(server: string): Promise<void> {
  try {
    await Promise.all([
      LocalStorage.save(serverKey, server),
      LocalStorage.save(serverTimeKey, String(Date.now())),
      LocalStorage.save(serverSettingsKey, discoverySettings()),
    ]);
  } catch {
    // The next start looks for a server again.
  }
}

/** The servers that the configured names announce, as their answers arrive. */
async function discover(): Promise<readonly string[]> {
  const found: string[] = [];
  const lookups = EnvConfigService.getServerList().map(async (name) => {
    try {
      const text = await Promise.race([DnsResolve.QueryTxt(name), after(lookupLimit, '')]);
      if (text !== '') found.push(await AESByteUtils.decryptPublished(text));
    } catch (error) {
      appLog(`[启动优化] 无法读取服务器名称: ${error}`);
    }
  });
  await Promise.race([Promise.all(lookups), after(discoveryLimit, undefined)]);
  return [...found];
}

/** The first server that answers; null as soon as all have failed. */
function first(checks: readonly Promise<string | null>[]): Promise<string | null> {
  const found = checks.map(async (check) => {
    const server = await check;
    if (server === null) throw new Error('No server');
    return server;
  });
  return Promise.race([Promise.any(found).catch(() => null), after(raceLimit, null)]);
}

const check = async (server: string): Promise<string | null> => ((await isHealthy(server)) ? server : null);

/**
 * Finds the server to work with: the typed one in the direct environment, else the one used last while it is well,
 * else the fastest of those that discovery finds. Null when there is none. One that is in use has answered a moment
 * ago: nobody waits to hear that it is well.
 */
export async function fastSelectServer(
  milestone: Milestone = () => undefined,
  isInUse = false,
): Promise<string | null> {
  milestone('server_select_start');
  const lastServer = rememberedServer(isInUse);
  await EnvConfigService.loadEnvConfig();
  if (ServerConfig.currentEnv === Environment.direct) {
    const server = ServerConfig.localIpServer.replace(/\/$/, '');
    if (!isInUse && !(await isHealthy(server, '', 5))) return null;
    milestone('server_local_ip_ok');
    return server;
  }

  const remembered = await lastServer;
  if (remembered && isInUse) return remembered;
  const known = remembered ? check(remembered) : Promise.resolve(null);
  if (await Promise.race([known, after(patience, null)])) {
    milestone('server_from_cache');
    return remembered;
  }
  // It may still be the first to answer.
  const fastest = await first([known, discoverFastest(milestone)]);
  // A slow disk is no reason to keep a person waiting.
  if (fastest) void rememberServer(fastest);
  return fastest;
}

async function discoverFastest(milestone: Milestone): Promise<string | null> {
  milestone('dns_resolve_start');
  const servers = await discover();
  milestone('dns_resolve_done');
  if (servers.length === 0) return null;
  milestone('server_test_start');
  const fastest = await first(servers.map(check));
  milestone('server_test_done');
  return fastest;
}
