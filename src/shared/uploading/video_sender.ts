import { Application } from '@/core/foundation/event_bus';
import { StopUploadFileEvent } from '@/core/foundation/events';
import { VideoAPI } from '@/core/services/api/api_video';
import { Store } from '@/core/state/notifier';
import { anyText } from '@/domain/parse';
import { host } from '@/platform/host';

interface SendingState {
  stage: 'idle' | 'compressing' | 'sending';
  /** Of the compression, from 0 to 100. */
  percent: number;
  /** Bytes. */
  sent: number;
  total: number;
}

const idle: SendingState = { stage: 'idle', percent: 0, sent: 0, total: 0 };

/** How far the present stage is, from 0 to 1. */
export const partOf = ({ stage, percent, sent, total }: SendingState): number =>
  stage === 'compressing' ? percent / 100 : total > 0 ? Math.min(1, sent / total) : 0;

/** Brings a film of the phone to the service: made smaller where that helps, and in parts that survive a failure. */
export class VideoSender extends Store<SendingState> {
  private stop: AbortController | undefined;
  /** The copy that goes out; the film itself where there is none. */
  private file = '';
  /** What has arrived and was not published yet. */
  private arrived: { path: string; md5: string } | undefined;

  constructor() {
    super(idle);
  }

  /** Answers the id under which the service has the film, undefined when it was cancelled; fails in people's words. */
  async send(path: string, isShort: boolean): Promise<string | undefined> {
    const { arrived } = this;
    // Asked for a second time, the service may not know it any more.
    this.arrived = undefined;
    if (arrived?.path === path) return arrived.md5;
    const stop = new AbortController();
    const { signal } = stop;
    this.stop = stop;
    this.set({ ...idle, stage: 'compressing' });
    try {
      const { compressForUpload } = await import('@/core/services/uploads/video_compress_service');
      const onProgress = (percent: number) => this.set({ percent });
      this.file = await compressForUpload(path, { isShort, onProgress, signal });
      if (signal.aborted) return undefined;
      this.set({ stage: 'sending', total: await host.files.size(this.file) });
      signal.addEventListener('abort', () => Application.eventBus.fire(new StopUploadFileEvent(this.file)));
      const { code, data, error } = await VideoAPI.upload(this.file, (sent, total) => this.set({ sent, total }));
      if (signal.aborted) return undefined;
      const md5 = anyText(data?.md5);
      if (code !== 1 || md5 === '') throw new Error(error || '视频上传失败');
      this.arrived = { path, md5 };
      return md5;
    } catch (error) {
      if (signal.aborted) return undefined;
      throw error;
    } finally {
      if (signal.aborted) await this.forget();
      this.set(idle);
    }
  }

  /** Nothing more leaves the phone. */
  cancel(): void {
    this.stop?.abort();
  }

  /** The film was published, or is not wanted any more. */
  async forget(): Promise<void> {
    this.arrived = undefined;
    const { forgetCompressed } = await import('@/core/services/uploads/video_compress_service');
    await forgetCompressed(this.file);
  }

  override dispose(): void {
    this.cancel();
    super.dispose();
  }
}
