export interface NameResolver {
  /** The addresses of a host name; fails after `timeout` milliseconds. */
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
  /** What the installer was told: channel and agent code, each "0" when there is none. */
  installChannel: { tid: string; agent: string };
}

export interface System {
  information(): Promise<DeviceInformation>;
  /** Bytes of memory that the client's processes hold. */
  residentMemory(): Promise<number>;
  /** Opens an address in the computer's own browser or another application. */
  openOutside(url: string): Promise<boolean>;
  /** Ends the client. */
  exit(): Promise<void>;
}
