import { appLog } from '@/core/utils/log_service';
import type { DevicePerformanceLevel } from '@/platform/contract/ciphers';
import { DeviceAdaptiveConfig } from '../services/device/device_adaptive_config';

/** Milliseconds of film ahead of the picture. */
export interface BufferConfig {
  /** More is fetched as soon as there is less than this. */
  readonly min: number;
  /** No more is fetched above this. */
  readonly max: number;
  /** Needed before the first picture moves. */
  readonly beforePlayback: number;
  /** Needed before the picture moves again after it had to stop. */
  readonly afterRebuffer: number;
}

const config = (min: number, max: number, beforePlayback: number, afterRebuffer: number): BufferConfig => ({
  min,
  max,
  beforePlayback,
  afterRebuffer,
});

const shortVideo = config(5_000, 30_000, 800, 2_000);
const longVideo: Record<DevicePerformanceLevel, BufferConfig> = {
  low: config(10_000, 30_000, 1_500, 3_000),
  medium: config(20_000, 50_000, 1_200, 3_500),
  high: config(30_000, 80_000, 1_000, 4_000),
  flagship: config(40_000, 120_000, 800, 3_000),
};

/** Fits the players' buffers to the device. */
export class VideoPlayerOptimizer {
  static readonly instance = new VideoPlayerOptimizer();
  private initialized = false;

  async initialize(): Promise<void> {
    if (this.initialized) return;
    this.initialized = true;
    await DeviceAdaptiveConfig.instance.initialize();
    appLog(`[VideoOptimizer] 初始化完成: ${DeviceAdaptiveConfig.instance.level}`);
  }

  getBufferConfig({ isShortVideo = false } = {}): BufferConfig {
    return isShortVideo ? shortVideo : longVideo[DeviceAdaptiveConfig.instance.level];
  }
}
