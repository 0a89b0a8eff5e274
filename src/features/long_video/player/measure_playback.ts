import { VideoPerformanceAnalytics } from '@/app/not_yet';
import type { VideoValue } from '@/core/playback/engine/video_core';

export interface PlaybackMeasuring {
  /** Called at every change of the player. */
  follow(value: VideoValue): void;
  end(): void;
}

const { instance: analytics } = VideoPerformanceAnalytics;

/** Tells the statistics how long a film takes to begin and how often it has to wait. */
export function measurePlayback(hash: string): PlaybackMeasuring {
  let hasBegun = false;
  let isWaiting = false;
  analytics.startSession(hash);
  return {
    follow({ position, duration, state }) {
      if (!hasBegun && duration > 0 && position > 0) {
        hasBegun = true;
        analytics.recordFirstFrame();
      }
      if (isWaiting === (state === 'buffering')) return;
      isWaiting = !isWaiting;
      if (isWaiting) analytics.startBuffering();
      else analytics.endBuffering();
    },
    end: () => analytics.endSession(),
  };
}
