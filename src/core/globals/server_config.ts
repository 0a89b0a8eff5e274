import { AppConfig } from '@/domain/models/app_config';
import { settings } from '@/platform/settings';
import { watched } from '../state/watched';
import { ScreenInfo } from './screen_info';
import { SessionStore } from './session_store';

export const Environment = { production: 0, direct: 1, test: 2 } as const;

let typedServer: string | undefined;

/** The server in use and what it told the client at the start; views watch the configuration arrive. */
export const ServerConfig = watched({
  /** One of `Environment`, or any other number that was once stored. */
  currentEnv: Environment.production as number,
  get testServerList(): readonly string[] {
    return settings().discovery.test;
  },
  get prodServerList(): readonly string[] {
    return settings().discovery.production;
  },
  /** The server of the direct environment, with or without a scheme. */
  get localIpServer(): string {
    return typedServer ?? settings().discovery.direct;
  },
  set localIpServer(address: string) {
    typedServer = address;
  },
  /** While false, every video plays. */
  playGateEnabled: true,
  appName: '云帆',
  appVersion: '',
  /** The selected server; empty until there is one. */
  baseUrl: '',
  /** The reduced mode, in which the service has named another server. */
  verifyingMode: false,
  appConfig: AppConfig.empty,
  /** The service has been asked what it advertises and has not answered yet. */
  adsAreComing: false,
  /** When the service last told it; the one that the device remembers does not count. */
  configuredAt: 0,
  deviceId: '',
  deviceLabel: '',

  get remoteLiveSdkUrl(): string {
    return this.buildRemoteLiveSdkUrl(0, ScreenInfo.statusBarHeight);
  },

  /** Signs the device in at the live pages: never log this address. */
  buildRemoteLiveSdkUrl(bottomInset: number, topInset: number): string {
    const guid = encodeURIComponent(SessionStore.localData.user_guid);
    const env = this.currentEnv === Environment.production ? 3 : 2;
    return (
      `${this.baseUrl}/live.html?guid=${guid}&did=${encodeURIComponent(this.deviceId)}&env=${env}` +
      `&safeTopHeight=${Math.trunc(topInset)}&safeBottomHeight=${Math.trunc(bottomInset)}&isNav=0`
    );
  },
});
