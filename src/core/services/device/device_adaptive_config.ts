/*
 * Grades the device by its processor name or, where that is not listed, by its SDK level, and
 * answers whether it reaches a given grade. initialize fetches the facts from the host and keeps
 * what classifyDevice makes of them; callers that ask earlier are measured against medium.
 */
import type { DevicePerformanceLevel } from '@/platform/contract/ciphers';
import type { DeviceInformation } from '@/platform/contract/system';
import { host } from '@/platform/host';
import { appLog } from '../../utils/log_service';

/**
 * From weakest to strongest: isAtLeast compares positions in this list.
 */
const levels: readonly DevicePerformanceLevel[] = ['low', 'medium', 'high', 'flagship'];

/** Parts of processor names, tried in this order. */
const processors: readonly [DevicePerformanceLevel, readonly string[]][] = [
  ['flagship', ['snapdragon 8', 'dimensity 9', 'exynos 2', 'tensor', 'kirin 9']],
  ['high', ['snapdragon 7', 'dimensity 8', 'exynos 1', 'kirin 8']],
  ['low', ['mt67', 'mt65', 'sc', 'rk', 'msm8917', 'msm8937']],
];

export function classifyDevice({
  hardware,
  sdkLevel,
}: Pick<DeviceInformation, 'hardware' | 'sdkLevel'>): DevicePerformanceLevel {
  const name = hardware.toLowerCase();
  const known = processors.find(([, parts]) => parts.some((part) => name.includes(part)));
  if (known) return known[0];
  // An unlisted processor is high from SDK level 33, medium from 29 to 32 and low below; flagship
  // comes from the name alone.
  return sdkLevel >= 33 ? 'high' : sdkLevel < 29 ? 'low' : 'medium';
}

/** How much this device can do; many limits of the client follow it. */
export class DeviceAdaptiveConfig {
  static readonly instance = new DeviceAdaptiveConfig();
  private initialized = false;
  /** Medium until the device has been looked at. */
  level: DevicePerformanceLevel = 'medium';

  async initialize(): Promise<void> {
    if (this.initialized) return;
    // A failed query also counts as done, so it isn't repeated.
    this.level = await host.system.information().then(classifyDevice, (error: unknown) => {
      appLog(`[DeviceConfig] 检测失败: ${error}`);
      return 'medium' as const;
    });
    this.initialized = true;
    appLog(`[DeviceConfig] 设备等级: ${this.level}`);
  }

  isAtLeast(level: DevicePerformanceLevel): boolean {
    return levels.indexOf(this.level) >= levels.indexOf(level);
  }
}
