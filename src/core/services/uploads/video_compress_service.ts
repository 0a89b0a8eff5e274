import type { Conversion } from 'mediabunny';
import { FormatUtils } from '@/core/utils/format_utils';
import { appLog } from '@/core/utils/log_service';
import { fileAddress } from '@/platform/contract/files';
import { host } from '@/platform/host';
import { fingerprint } from './fingerprint';

const compressedFrom = 10 * 1024 * 1024;
const keptFor = 24 * 3600 * 1000;
/** A copy in the making grows all the time. */
const draftKeptFor = 60 * 1000;
const place = '/temporary/compressed_videos';
/** What is read ahead of a film that is being compressed. */
const readAhead = 16 * 1024 * 1024;
const piece = 4 * 1024 * 1024;

/** The long and the short side. */
const sizes = { short: [1280, 720], long: [1920, 1080] } as const;

interface CompressOptions {
  isShort: boolean;
  /** From 0 to 100. */
  onProgress: (percent: number) => void;
  signal: AbortSignal;
}

/**
 * Answers the file to send: a smaller copy of a large film, or the film itself where there is none to be had. The
 * copy stays until `forgetCompressed`, so that the same film, picked again, goes on with the same bytes.
 */
export async function compressForUpload(path: string, options: CompressOptions): Promise<string> {
  const size = await host.files.size(path);
  if (size < compressedFrom) return path;
  const { isShort, signal } = options;
  const copy = `${place}/${await fingerprint(path, size, signal)}_${isShort ? 'short' : 'long'}.mp4`;
  if (await host.files.stat(copy)) return copy;
  await removeOld();
  // The encoder of a stopped attempt may still be winding down.
  const draft = `${copy}.${Date.now()}.part`;
  try {
    await Promise.race([compress(path, draft, options), untilStopped(signal)]);
    const smaller = await host.files.size(draft);
    appLog(`[VideoCompress] ${FormatUtils.formatFileSize(size)} -> ${FormatUtils.formatFileSize(smaller)}`);
    if (smaller > 0 && smaller < size && !signal.aborted) {
      await host.files.rename(draft, copy);
      return copy;
    }
  } catch (error) {
    if (!signal.aborted) appLog(`[VideoCompress] 压缩异常: ${error}`);
  }
  await host.files.remove(draft).catch(() => {});
  return path;
}

const untilStopped = (signal: AbortSignal): Promise<never> =>
  new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));

/** The copy has arrived, or is not wanted any more. A film that was sent as it is stays. */
export async function forgetCompressed(path: string): Promise<void> {
  if (path.startsWith(`${place}/`)) await host.files.remove(path).catch(() => {});
}

/** Copies that nobody came back for. */
async function removeOld(): Promise<void> {
  for (const { path, modified } of await host.files.list(place)) {
    const time = path.endsWith('.part') ? draftKeptFor : keptFor;
    if (Date.now() - modified > time) await host.files.remove(path);
  }
}

async function compress(path: string, draft: string, { isShort, onProgress, signal }: CompressOptions): Promise<void> {
  const { ALL_FORMATS, Conversion, Input, Mp4OutputFormat, Output, QUALITY_MEDIUM, StreamTarget, UrlSource } =
    await import('mediabunny');
  const [long, short] = sizes[isShort ? 'short' : 'long'];
  // In this format everything is written once and in order.
  const format = new Mp4OutputFormat({ fastStart: 'fragmented', minimumFragmentDuration: 2 });
  const write = async ({ data }: { data: Uint8Array }) => {
    if (!signal.aborted) await host.files.append(draft, data);
  };
  const input = new Input({
    formats: ALL_FORMATS,
    source: new UrlSource(fileAddress(path), { maxCacheSize: readAhead }),
  });
  let conversion: Conversion | undefined;
  const stop = () => void conversion?.cancel();
  signal.addEventListener('abort', stop);
  try {
    conversion = await Conversion.init({
      input,
      output: new Output({
        format,
        target: new StreamTarget(new WritableStream({ write }), { chunked: true, chunkSize: piece }),
      }),
      tracks: 'primary',
      video: async (track) => {
        const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()];
        const scale = Math.min(1, long / Math.max(width, height), short / Math.min(width, height));
        const even = (length: number) => Math.round((length * scale) / 2) * 2;
        return {
          width: even(width),
          height: even(height),
          fit: 'fill',
          codec: 'avc',
          quality: QUALITY_MEDIUM,
          forceTranscode: true,
        };
      },
    });
    if (signal.aborted) return;
    if (!conversion.isValid) throw new Error(conversion.discardedTracks.map(({ reason }) => reason).join());
    conversion.onProgress = (part) => onProgress(part * 100);
    await conversion.execute();
  } finally {
    signal.removeEventListener('abort', stop);
    input.dispose();
  }
}
