/// <reference path="./hls_light.d.ts" />
import type Hls from 'hls.js/light';
import type { ErrorData, Fragment, HlsConfig, LoadPolicy } from 'hls.js/light';
import { LogService } from '@/core/utils/log_service';
import { nextTurn } from '@/core/utils/wait';
import { fileAddress } from '@/platform/contract/files';
import { damagedStatus, lostStatus, streamAddress } from '@/platform/contract/streams';
import { host } from '@/platform/host';
import type { BufferConfig } from '../video_player_optimizer';
import { Gaps } from './gaps';

/** Why a film does not play. */
export type VideoFault = 'network' | 'broken' | 'missing' | 'codec';

interface FeedEvents {
  onFault(fault: VideoFault): void;
  /** The engine has choked on a piece, and plays nothing more of this feed. */
  onChoked(): void;
  onMore(): void;
}

/** Brings a film into an element. */
export interface Feed {
  /** Comes in pieces that this client fetches; files are the engine's own business. */
  readonly isStream: boolean;
  /** Fetches no more than the first picture needs until this is called. */
  run(): void;
  /** Tries again what did not arrive. */
  again(): void;
  /** Gives back the piece on which the engine has choked at this second: the next time it comes from somebody else. */
  giveBack(position: number): Promise<unknown>;
  end(): void;
}

interface FeedOptions extends FeedEvents {
  /** False once the element may play another film. */
  isWanted(): boolean;
  startPosition: number;
  buffer: BufferConfig;
}

const isHls = (path: string) => /\.m3u8(?:$|[?#])/i.test(path);
/** The host already hands it out as a stream. */
const isServed = (path: string) => path.startsWith('/_host/');
const isRemote = (path: string) => /^(?:https?|blob):/i.test(path);

/**
 * `path` is a path of the phone, with or without "file://", or an address of the network. Answers nothing when the film
 * is no longer wanted by then.
 */
export async function openFeed(
  element: HTMLVideoElement,
  path: string,
  options: FeedOptions,
): Promise<Feed | undefined> {
  const source = path.replace(/^file:\/\//, '');
  if (isHls(source)) return openHls(element, isServed(source) ? source : streamAddress(source), options);
  if (options.startPosition > 0) {
    const start = () => {
      element.currentTime = options.startPosition;
    };
    element.addEventListener('loadedmetadata', start, { once: true });
  }
  element.src = isRemote(source) ? source : fileAddress(source);
  return { isStream: false, run() {}, again: () => element.load(), giveBack: async () => {}, end() {} };
}

/** Why the engine could not make anything of a file: it says the same when there is none. */
export async function faultOfFile(path: string): Promise<VideoFault> {
  const source = path.replace(/^file:\/\//, '');
  try {
    if (!isRemote(source)) return (await host.files.stat(source)) ? 'codec' : 'missing';
    const { status } = await host.http.request({
      method: 'HEAD',
      url: source,
      timeouts: { connect: 5_000, receive: 5_000 },
    });
    return status >= 500 ? 'network' : status >= 400 ? 'missing' : 'codec';
  } catch {
    return 'network';
  }
}

let code: Promise<typeof Hls> | undefined;

/** Fetches the code for streams before the first one is opened. */
export const loadHls = (): Promise<typeof Hls> => {
  code ??= import('hls.js/light').then((module) => module.default);
  code.catch(() => {
    code = undefined;
  });
  return code;
};

// The host knows other servers and its own time limits: the player only waits for its answer.
const policy: LoadPolicy = {
  default: {
    maxTimeToFirstByteMs: Number.POSITIVE_INFINITY,
    maxLoadTimeMs: 120_000,
    timeoutRetry: null,
    errorRetry: null,
  },
};

/** How hls.js calls it when the engine can make nothing of a piece. */
const refusedByEngine = 'HlsJsSourceBufferError';
/** Seconds. */
const decodedAhead = 0.5;
/** Milliseconds. */
const wakenAfter = 700;

async function openHls(element: HTMLVideoElement, address: string, options: FeedOptions): Promise<Feed | undefined> {
  const Hls = await loadHls();
  // The page that shows the film is often being drawn in this very moment: together they would hold up a finger.
  await nextTurn();
  if (!options.isWanted()) return undefined;
  const { buffer, startPosition } = options;
  const config: Partial<HlsConfig> = {
    startPosition: startPosition > 0 ? startPosition : -1,
    maxBufferLength: 0.1,
    maxMaxBufferLength: 0.1,
    backBufferLength: 20,
    // Otherwise the first segment waits for the next tick of a slow clock.
    startFragPrefetch: true,
    // A thread takes longer to start than the first segment to read.
    enableWorker: false,
    manifestLoadPolicy: policy,
    playlistLoadPolicy: policy,
    fragLoadPolicy: policy,
  };
  const hls = new Hls(config);
  const gaps = new Gaps(hls, Hls, element, startPosition);
  let choking: Fragment | undefined;
  let waking: ReturnType<typeof setTimeout> | undefined;
  hls.on(Hls.Events.BUFFER_APPENDED, () => {
    options.onMore();
    clearTimeout(waking);
    waking = setTimeout(wake, wakenAfter, element);
  });
  hls.on(Hls.Events.ERROR, (_, data) => {
    const { frag } = data;
    if (gaps.take(data)) return;
    if (frag && data.error.name === refusedByEngine) {
      choking = frag;
      options.onChoked();
      return;
    }
    if (!data.fatal) return;
    LogService.instance.warning(`[Player] ${data.details} ${data.response?.code ?? ''}`, data.error);
    options.onFault(faultOf(data));
  });
  hls.loadSource(address);
  hls.attachMedia(element);
  return {
    isStream: true,
    run() {
      hls.config.maxBufferLength = buffer.min / 1000;
      hls.config.maxMaxBufferLength = buffer.max / 1000;
    },
    again: () => hls.startLoad(element.currentTime),
    giveBack(position) {
      const all = hls.latestLevelDetails?.fragments ?? [];
      // A decoder is a little ahead of the picture.
      const near = all.filter(({ start, end }) => start < position + decodedAhead && position < end);
      return Promise.allSettled((choking ? [choking] : near).map(({ url }) => fetch(url, { method: 'DELETE' })));
    },
    end() {
      clearTimeout(waking);
      hls.destroy();
    },
  };
}

/** WebKit now and then has the film and shows nothing of it, until somebody goes to a place in it. */
function wake(element: HTMLVideoElement): void {
  const { buffered, currentTime, readyState, seeking } = element;
  const isAsleep = readyState === element.HAVE_METADATA && !seeking;
  for (let at = 0; isAsleep && at < buffered.length; at++)
    if (buffered.start(at) <= currentTime && buffered.end(at) > currentTime + decodedAhead)
      element.currentTime = currentTime;
}

function faultOf({ type, details, response }: ErrorData): VideoFault {
  if (/codec/i.test(details)) return 'codec';
  const isDamaged = [404, lostStatus, damagedStatus].includes(response?.code ?? 0) || /pars|empty/i.test(details);
  return type === 'networkError' && !isDamaged ? 'network' : 'broken';
}
