import { open, readFile, rename, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { stringHash } from '@/core/utils/string_hash';
import type { TransferPace } from '../../contract/downloads';
import { PlatformFailure } from '../../contract/failure';
import type { HttpClient } from '../../contract/http';
import type { DataDirectory } from '../storage/data_directory';
import { isDiskFull } from '../storage/disk_full';
import { hostEnds, type Transfer } from './transfer';

interface DownloadChunk {
  index: number;
  /** The first byte in the remote file, and one past the last. */
  start: number;
  end: number;
  /** Bytes of it that lie on the disk. */
  downloaded: number;
  completed: boolean;
}

interface DownloadTaskState {
  url: string;
  savePath: string;
  totalSize: number;
  chunks: DownloadChunk[];
}

/** No film is larger; a server that says so would have the disk filled. */
const largestFile = 64 * 2 ** 30;
/** Smaller files come in one piece. */
const worthCutting = 10 * 2 ** 20;
const usualPace: TransferPace = {
  chunkSize: 4 * 2 ** 20,
  concurrent: 4,
  timeout: 30_000,
  receiveTimeout: 60_000,
  maxRetries: 3,
};
const speedEvery = 1_000;

/** Brings one large file onto the disk, in several ranges at the same time. A broken download goes on where it was. */
export class ChunkedDownloadService {
  pace = usualPace;

  constructor(
    private readonly data: DataDirectory,
    private readonly http: HttpClient,
  ) {}

  /** `savePath` is a path of the phone. A download that is cancelled leaves nothing behind. */
  async download(url: string, savePath: string, { signal, onProgress }: Transfer): Promise<void> {
    const task = await this.begin(url, savePath, signal);
    if (!task) return;
    const speed = speedometer();
    const tell = () => {
      const received = task.chunks.reduce((sum, { downloaded }) => sum + downloaded, 0);
      onProgress(received, task.totalSize, speed(received));
    };
    try {
      await this.fetchAll(task, signal, tell);
      await this.merge(task);
      await this.forget(url, savePath);
    } catch (error) {
      if (signal.aborted && signal.reason !== hostEnds) await this.forget(url, savePath);
      throw error;
    }
  }

  /** Removes what a download to this place has left for its next try. */
  async forget(url: string, savePath: string): Promise<void> {
    await rm(this.data.resolve(stateOf(url)), { force: true });
    await rm(this.data.resolve(`${savePath}.chunks`), { recursive: true, force: true });
  }

  /** Goes on with what an earlier try has left, where it was the same file; undefined when that was all of it. */
  private async begin(url: string, savePath: string, signal: AbortSignal): Promise<DownloadTaskState | undefined> {
    const { timeout: connect, receiveTimeout: receive } = this.pace;
    const { headers } = await this.http.request({ method: 'HEAD', url, timeouts: { connect, receive } }, { signal });
    const totalSize = Number.parseInt(headers['content-length'] ?? '', 10);
    if (!(totalSize > 0)) throw new PlatformFailure('bad_response', 'The file has no length');
    if (totalSize > largestFile) throw new PlatformFailure('bad_response', `A file of ${totalSize} bytes`);
    const there = await stat(this.data.resolve(savePath)).catch(() => undefined);
    if (there?.size === totalSize) return undefined;
    const kept = await this.read(url);
    if (kept?.savePath === savePath && kept.totalSize === totalSize) return kept;

    // Chunks of another file would be taken for this one's.
    await this.forget(url, savePath);
    const isCut = totalSize >= worthCutting && headers['accept-ranges'] === 'bytes';
    const size = isCut ? this.pace.chunkSize : totalSize;
    const chunks = Array.from({ length: Math.ceil(totalSize / size) }, (_, index) => ({
      index,
      start: index * size,
      end: Math.min((index + 1) * size, totalSize),
      downloaded: 0,
      completed: false,
    }));
    const task = { url, savePath, totalSize, chunks };
    await this.save(task);
    return task;
  }

  private async fetchAll(task: DownloadTaskState, signal: AbortSignal, tell: () => void): Promise<void> {
    // Also those that were complete: their files may have gone since.
    const waiting = [...task.chunks];
    const failures: unknown[] = [];
    const work = async () => {
      for (let chunk = waiting.shift(); chunk && !signal.aborted; chunk = waiting.shift()) {
        try {
          await this.fetchChunk(task, chunk, signal, tell);
          chunk.completed = true;
          await this.save(task);
        } catch (error) {
          failures.push(error);
        }
      }
    };
    tell();
    await Promise.all(Array.from({ length: this.pace.concurrent }, work));
    signal.throwIfAborted();
    if (failures.length > 0) throw failures[0];
  }

  private async fetchChunk(
    task: DownloadTaskState,
    chunk: DownloadChunk,
    signal: AbortSignal,
    tell: () => void,
  ): Promise<void> {
    for (let attempt = 0; ; attempt++) {
      try {
        await this.tryChunk(task, chunk, signal, tell);
        return;
      } catch (error) {
        if (signal.aborted || isDiskFull(error) || attempt >= this.pace.maxRetries) throw error;
        await wait(1000 * 2 ** attempt, undefined, { signal });
      }
    }
  }

  private async tryChunk(
    { url, savePath, totalSize }: DownloadTaskState,
    chunk: DownloadChunk,
    signal: AbortSignal,
    tell: () => void,
  ): Promise<void> {
    const file = chunkPath(savePath, chunk.index);
    const place = this.data.resolve(file);
    const size = chunk.end - chunk.start;
    chunk.downloaded = (await stat(place).catch(() => undefined))?.size ?? 0;
    if (chunk.downloaded > size) {
      await rm(place, { force: true });
      chunk.downloaded = 0;
    }
    if (chunk.downloaded === size) return;
    const isWhole = size === totalSize && chunk.downloaded === 0;
    const refused = new AbortController();
    const before = chunk.downloaded;
    const headers = isWhole ? undefined : { range: `bytes=${chunk.start + before}-${chunk.end - 1}` };
    const timeouts = { connect: this.pace.timeout, receive: this.pace.receiveTimeout };
    await this.http
      .request(
        { url, headers, timeouts, largest: size - before, answer: { file, append: true } },
        {
          signal: AbortSignal.any([signal, refused.signal]),
          onHead(status) {
            if (status === (isWhole ? 200 : 206)) return;
            // A whole file in the place of a part would only look complete.
            refused.abort();
            throw new PlatformFailure('bad_response', `A part of a file was answered with ${status}`, status);
          },
          onReceived(received) {
            chunk.downloaded = before + received;
            tell();
          },
        },
      )
      .catch(async (error: unknown) => {
        // Without ranges the next try has to begin anew.
        if (refused.signal.aborted && size === totalSize) await rm(place, { force: true });
        throw error;
      });
    chunk.downloaded = (await stat(place)).size;
    if (chunk.downloaded !== size) throw new PlatformFailure('connection', 'The file broke off');
  }

  private async merge({ savePath, totalSize, chunks }: DownloadTaskState): Promise<void> {
    if (chunks.length === 1) return rename(this.data.resolve(chunkPath(savePath, 0)), this.data.resolve(savePath));
    const target = await open(this.data.resolve(savePath), 'w');
    try {
      for (const { index } of chunks) {
        const chunk = await open(this.data.resolve(chunkPath(savePath, index)));
        for await (const piece of chunk.createReadStream()) await target.writeFile(piece as Buffer);
      }
      const { size } = await target.stat();
      if (size !== totalSize) throw new PlatformFailure('other', `${size} bytes in place of ${totalSize}`);
    } finally {
      await target.close();
    }
  }

  private async read(url: string): Promise<DownloadTaskState | undefined> {
    try {
      const state = JSON.parse(await readFile(this.data.resolve(stateOf(url)), 'utf8')) as DownloadTaskState;
      return state.url === url && Array.isArray(state.chunks) && state.chunks.length > 0 ? state : undefined;
    } catch {
      return undefined;
    }
  }

  /** A state that cannot be written only makes the next try longer. */
  private async save(task: DownloadTaskState): Promise<void> {
    await writeFile(this.data.resolve(stateOf(task.url)), JSON.stringify(task)).catch(() => {});
  }
}

const stateOf = (url: string) => `/temporary/download_task_${stringHash(url)}.json`;
const chunkPath = (savePath: string, index: number) =>
  join(dirname(savePath), `${savePath.replace(/^.*\//, '')}.chunks`, `chunk_${index}`);

/** Bytes a second, measured once a second. */
function speedometer(): (received: number) => number {
  let last: { received: number; at: number } | undefined;
  let speed = 0;
  return (received) => {
    const now = performance.now();
    last ??= { received, at: now };
    if (now - last.at >= speedEvery) {
      speed = Math.round(((received - last.received) * 1000) / (now - last.at));
      last = { received, at: now };
    }
    return speed;
  };
}
