import type { VideoFault } from './feed';

export type VideoPlayerState = 'idle' | 'loading' | 'ready' | 'playing' | 'paused' | 'buffering' | 'ended' | 'error';

/** What a player shows of itself. All times are seconds; they are 0 until the film has told them. */
export interface VideoValue {
  state: VideoPlayerState;
  /** It plays as soon as it can. */
  isWanted: boolean;
  /** What went wrong, in the person's words; empty unless `state` is `error`. */
  error: string;
  /** How often in a row the network did not bring it; it is asked for again by itself. */
  failures: number;
  position: number;
  duration: number;
  /** How far the film has arrived without a gap. */
  buffered: number;
  width: number;
  height: number;
  /** The first picture is there to be shown. */
  hasPicture: boolean;
  /** The engine refuses the sound until somebody touches the page. */
  isSilenced: boolean;
}

/** Before anything is known. */
export const nothing: VideoValue = {
  state: 'idle',
  isWanted: false,
  error: '',
  failures: 0,
  position: 0,
  duration: 0,
  buffered: 0,
  width: 0,
  height: 0,
  hasPicture: false,
  isSilenced: false,
};

export const faultTexts: Record<VideoFault, string> = {
  network: '视频加载失败，请检查网络后重试',
  broken: '视频文件已损坏，暂时无法播放',
  missing: '视频文件不存在，可能已被删除',
  codec: '当前设备不支持播放该视频',
};
