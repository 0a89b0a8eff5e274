import { appLog } from '@/core/utils/log_service';

type VideoQualityLevel = 'auto';

/** Films come in one quality, which the service chooses; measurements name it. */
export class VideoQualityManager {
  static readonly instance = new VideoQualityManager();
  readonly level: VideoQualityLevel = 'auto';
}

/** Only announces itself: with one quality there is nothing to watch over. */
export class VideoQualityMonitorService {
  static readonly instance = new VideoQualityMonitorService();
  private initialized = false;

  async initialize(): Promise<void> {
    if (this.initialized) return;
    this.initialized = true;
    appLog('[VideoQuality] 初始化完成');
  }
}
