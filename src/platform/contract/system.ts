import type { CallOptions } from './call';

export interface NameResolver {
  /** The addresses of a host name, or of a server that could be reached; fails after `timeout` milliseconds. */
  lookup(name: string, timeout: number): Promise<string[]>;
}

export interface DeviceInformation {
  /** The platform's identifier of this device, or empty where it has none. */
  identifier: string;
  brand: string;
  model: string;
  /** The name of its processor board. */
  hardware: string;
  buildId: string;
  sdkLevel: number;
  osVersion: string;
  locale: string;
  packageName: string;
  version: string;
  /** SHA-256 of the key that this application is signed with, in hex. */
  certificate: string;
  /** What the installer was told: channel and agent code, each "0" when there is none. */
  installChannel: { tid: string; agent: string };
}

/** What an application package says of itself. */
export type PackageInformation = Pick<DeviceInformation, 'packageName' | 'version' | 'certificate'>;

/** What other applications of the phone open: a browser, telephone, mail and the usual payment ones. */
const openable = new Set(['http', 'https', 'tel', 'sms', 'mailto', 'alipay', 'alipays', 'weixin', 'wxp', 'upwrp']);

export const opensOutside = (url: string): boolean =>
  openable.has(/^\s*([a-z][a-z0-9+.-]*):/i.exec(url)?.[1]?.toLowerCase() ?? '');

export interface System {
  information(): Promise<DeviceInformation>;
  /** Reads a package; null when it is none, or when its signature does not fit its content. */
  readPackage(path: string): Promise<PackageInformation | null>;
  /** Bytes of memory that the client's processes hold. */
  residentMemory(): Promise<number>;
  /** Opens an address in the computer's own browser or another application. */
  openOutside(url: string): Promise<boolean>;
  /** Tells of each text message that arrives at this phone, until it is cancelled. */
  watchTexts(options: CallOptions & { onText: (text: string) => void }): Promise<void>;
}
