import type { JsonObject } from '@/domain/parse';
import type { DevicePerformanceLevel } from '@/platform/contract/ciphers';
import type { NetworkQuality } from '../../device/network_quality_service';
import { localTimestamp } from '../local_timestamp';

/** The circumstances in which a playback begins. */
interface Circumstances {
  networkQuality: NetworkQuality;
  connectionType: string;
  deviceLevel: DevicePerformanceLevel;
  qualityLevel: string;
}

/** One film from the wish to see it until its player goes. Times are milliseconds. */
export class VideoPlaybackSession {
  usedPreload = false;
  usedCache = false;
  /** How long each wait for the network took. */
  readonly stalls: number[] = [];
  private readonly startTime = Date.now();
  private firstFrameTime: number | undefined;
  private endTime: number | undefined;

  constructor(
    readonly videoHash: string,
    readonly about: Circumstances,
  ) {}

  get sessionId(): string {
    return `${this.startTime}_${this.videoHash}`;
  }

  /** Answers how long people waited for it. */
  showFirstFrame(): number {
    this.firstFrameTime = Date.now();
    return this.firstFrameTime - this.startTime;
  }

  end(): void {
    this.endTime = Date.now();
  }

  /** Nothing watches how much of a film was played, so those fields say so. */
  toJson(): JsonObject {
    const { sessionId, videoHash, startTime, firstFrameTime, endTime = Date.now(), stalls, about } = this;
    const { networkQuality, connectionType, deviceLevel, qualityLevel } = about;
    return {
      sessionId,
      videoHash,
      startTime: localTimestamp(startTime),
      firstFrameDelayMs: firstFrameTime === undefined ? null : firstFrameTime - startTime,
      totalBufferingMs: stalls.reduce((sum, duration) => sum + duration, 0),
      bufferingCount: stalls.length,
      stallRate: 0,
      qualitySwitches: 0,
      totalPlayDuration: 0,
      sessionDuration: (endTime - startTime) / 1000,
      networkQuality,
      connectionType,
      deviceLevel,
      qualityLevel,
      usedPreload: this.usedPreload,
      usedCache: this.usedCache,
      completed: false,
      errorMessage: null,
    };
  }
}
