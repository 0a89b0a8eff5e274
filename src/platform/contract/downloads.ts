import type { CallOptions } from './call';
import type { ContentServers } from './streams';

export const DownloadState = { queued: 0, running: 1, done: 2, paused: -1, failed: -2 } as const;

/** One video that was wanted offline, as it is stored. */
export interface VideoDownloadTask {
  /** The video's hash, which also names its files. */
  id: string;
  title: string;
  /** Milliseconds. */
  duration: number;
  /** From 0 to 1. */
  process: number;
  /** What people read; nothing depends on it. */
  state: string;
  /** One of `DownloadState`. */
  state_code: number;
  /** "m3u8:" and a hash, or the address of an encrypted file. */
  video_url: string;
  cover_url: string;
  /** Paths of the phone; empty until there is such a file. */
  video_filename: string;
  cover_filename: string;
  islongvideo: boolean;
  /** Bytes on the disk, once it is done. */
  size: number;
}

export type NewDownload = Pick<
  VideoDownloadTask,
  'id' | 'title' | 'duration' | 'video_url' | 'cover_url' | 'islongvideo'
>;

export interface DownloadSettings {
  /** Mobile data is too dear for films. Only of use where the phone tells it from Wi-Fi. */
  wifiOnly: boolean;
  /** What waits when the client ends goes on with its next start. */
  autoDownload: boolean;
  /** How many films come at the same time. */
  maxConcurrent: number;
}

export const usualDownloadSettings: DownloadSettings = { wifiOnly: false, autoDownload: false, maxConcurrent: 1 };

/** Where a task goes in the queue; "top" is before whatever still waits. */
export type QueueMove = 'top' | 'up' | 'down' | 'bottom';

/** What the network of the moment allows; times are milliseconds. */
export interface TransferPace {
  chunkSize: number;
  /** Chunks at the same time. */
  concurrent: number;
  timeout: number;
  receiveTimeout: number;
  maxRetries: number;
}

/**
 * The downloads of this phone. They go on without a page; a new start of the host leaves them standing until somebody
 * wants them again, unless the settings say otherwise.
 */
export interface Downloads {
  /** Tells of the whole queue now and after every change, until the call is cancelled. */
  watch(options: CallOptions & { onChange: (tasks: VideoDownloadTask[]) => unknown }): Promise<void>;
  /** What somebody should know of the queue, such as that its list was damaged; told once, and empty otherwise. */
  notice(): Promise<string>;
  /** Nothing is fetched before the host knows from whom. */
  configure(options: { servers: ContentServers; pace?: TransferPace }): Promise<void>;
  settings(): Promise<DownloadSettings>;
  change(settings: Partial<DownloadSettings>): Promise<void>;
  /** False when the video is in the queue already. */
  add(task: NewDownload): Promise<boolean>;
  /** Queues again what stands still, failed or has lost its file. */
  resume(ids: string[]): Promise<void>;
  pause(ids: string[]): Promise<void>;
  /** Removes tasks with all their files; answers those whose files could not be removed, which stay. */
  remove(ids: string[]): Promise<string[]>;
  move(id: string, way: QueueMove): Promise<void>;
  /** Nobody looks, or the network is not the right one: what waits stands still until `resumeAfterBackground`. */
  pauseForBackground(): Promise<void>;
  resumeAfterBackground(): Promise<void>;
  /** The address that plays a downloaded playlist, whose directory is served until the next one; null without one. */
  serve(directory: string): Promise<string | null>;
  stopServing(): Promise<void>;
}
