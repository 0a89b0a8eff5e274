import { appLog } from '@/core/utils/log_service';
import type { DevicePerformanceLevel } from '@/platform/contract/ciphers';
import { DeviceAdaptiveConfig } from '../../services/device/device_adaptive_config';
import {
  type NetworkQuality,
  NetworkQualityService,
  networkQualities,
} from '../../services/device/network_quality_service';

/** How many may be fetched at the same time. */
interface Budget {
  playlists: number;
  /** First segments; no more than the first is ever fetched ahead. */
  segments: number;
}

const budgets: Record<DevicePerformanceLevel, Budget> = {
  low: { playlists: 1, segments: 1 },
  medium: { playlists: 2, segments: 1 },
  high: { playlists: 3, segments: 2 },
  flagship: { playlists: 4, segments: 2 },
};

let isForeground = true;

const isAtLeast = (quality: NetworkQuality) =>
  networkQualities.indexOf(NetworkQualityService.instance.quality) <= networkQualities.indexOf(quality);

/** How much may be fetched before anybody asked for it. The film that is on always comes first. */
export const VideoPreloadPolicy = {
  setVideoPreloadAppForeground(foreground: boolean): void {
    isForeground = foreground;
    appLog(`[VideoPreload] appForeground=${foreground}`);
  },
  /** Playlists: a few kilobytes each. */
  get allowsPlaylists(): boolean {
    return isForeground && isAtLeast('poor');
  },
  /** Segments: on a poor network they would take from the film that is on. */
  get allowsSegments(): boolean {
    return isForeground && isAtLeast('moderate');
  },
  get budget(): Budget {
    return budgets[DeviceAdaptiveConfig.instance.level];
  },
};
