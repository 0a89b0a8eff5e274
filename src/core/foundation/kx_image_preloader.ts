import type { DevicePerformanceLevel } from '@/platform/contract/ciphers';
import { host } from '@/platform/host';
import { DeviceAdaptiveConfig } from '../services/device/device_adaptive_config';
import { appLog } from '../utils/log_service';
import { AESByteUtils } from './aes_byte_utils';
import { PictureLoader } from './picture_loader';
import { pictureSource } from './picture_source';

const megabyte = 1024 * 1024;
const limits: Record<DevicePerformanceLevel, { batch: number; memory: number }> = {
  low: { batch: 4, memory: 16 * megabyte },
  medium: { batch: 6, memory: 32 * megabyte },
  high: { batch: 8, memory: 64 * megabyte },
  flagship: { batch: 12, memory: 96 * megabyte },
};

let starting: Promise<void> | undefined;
const loading = new Set<string>();

/** Fetches pictures before they are seen. */
export const KxImagePreloader = {
  /** Starts what decrypts pictures; once. */
  initialize(): Promise<void> {
    starting ??= AESByteUtils.initialize().then(() => appLog('[KxCachedImage] 初始化完成'));
    return starting;
  },

  /** Once the device's level is known: holds as much in memory as it can spare. */
  fitToDevice: (): Promise<void> =>
    host.pictures.holdInMemory(limits[DeviceAdaptiveConfig.instance.level].memory).catch(() => {}),

  preload(address: string): void {
    const source = pictureSource(address);
    if (!source || loading.has(source.address) || PictureLoader.known(source)) return;
    loading.add(source.address);
    PictureLoader.load(source)
      .catch(() => {})
      .finally(() => loading.delete(source.address));
  },

  /** The first few that are neither here nor on their way. */
  preloadBatch(addresses: readonly string[]): void {
    const missing = addresses.filter((address) => {
      const source = pictureSource(address);
      return source && !loading.has(source.address) && !PictureLoader.known(source);
    });
    for (const address of missing.slice(0, limits[DeviceAdaptiveConfig.instance.level].batch))
      KxImagePreloader.preload(address);
  },
};
