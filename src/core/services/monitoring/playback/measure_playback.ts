import type { VideoValue } from '@/core/playback/engine/video_value';
import { SmartVideoPreloadService } from '@/core/playback/preload/smart_video_preload_service';
import { VideoSegmentPreloader } from '@/core/playback/preload/video_segment_preloader';
import { VideoPerformanceAnalytics } from './video_performance_analytics';

export interface PlaybackMeasuring {
  /** Called at every change of the player. */
  follow(value: VideoValue): void;
  end(): void;
}

const { instance: analytics } = VideoPerformanceAnalytics;

/** Begins when somebody wants to see a film, and tells how long it takes to begin and how often it has to wait. */
export function measurePlayback(hash: string): PlaybackMeasuring {
  let hasBegun = false;
  let isWaiting = false;
  const session = analytics.startSession(hash);
  return {
    follow({ position, duration, state }) {
      if (!hasBegun && state === 'playing' && duration > 0 && position > 0) {
        hasBegun = true;
        analytics.recordFirstFrame();
      }
      if (isWaiting === (state === 'buffering')) return;
      isWaiting = !isWaiting;
      if (isWaiting) analytics.startBuffering();
      else analytics.endBuffering();
    },
    end: () => analytics.endSession(session),
  };
}

/** Tells whether the preloaders had been there before the person; called before anything is fetched for them. */
export function countPreloads(hash: string): void {
  analytics.recordPreloadUsage(SmartVideoPreloadService.instance.has(hash));
  analytics.recordCacheUsage(VideoSegmentPreloader.instance.has(hash));
  analytics.reportPreloadResourceSnapshot();
}
