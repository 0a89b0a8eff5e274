import { host } from '@/platform/host';

/** What diagnostics say about the device. */
interface PlatformDeviceInfo {
  platform: string;
  model: string;
  brand: string;
  systemVersion: string;
  appVersion: string;
  /** The id of the system's build, the same on all devices of one build. */
  deviceId: string;
  extra: Record<string, unknown>;
}

export abstract class PlatformAdapter {
  abstract getDeviceInfo(): Promise<PlatformDeviceInfo>;
}

class AndroidPlatformAdapter extends PlatformAdapter {
  async getDeviceInfo(): Promise<PlatformDeviceInfo> {
    const { model, brand, osVersion, version, buildId, sdkLevel } = await host.system.information();
    return {
      platform: 'android',
      model,
      brand,
      systemVersion: osVersion,
      appVersion: version,
      deviceId: buildId,
      extra: { sdkInt: sdkLevel },
    };
  }
}

export const createPlatformAdapter = (): PlatformAdapter => new AndroidPlatformAdapter();
