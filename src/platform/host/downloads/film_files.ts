import { readdirSync, rmSync } from 'node:fs';
import { readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { FormatUtils } from '@/core/utils/format_utils';
import { pictureKey } from '@/domain/protected_picture';
import type { TransferPace, VideoDownloadTask } from '../../contract/downloads';
import type { HttpClient } from '../../contract/http';
import type { ContentServers } from '../../contract/streams';
import { decryptBlock } from '../ciphers/decrypt_block';
import { decryptFile } from '../ciphers/decrypt_file';
import type { PartLoader } from '../playback/part_loader';
import type { PublishedPlaylists } from '../playback/published_playlists';
import type { DataDirectory } from '../storage/data_directory';
import { isDiskFull } from '../storage/disk_full';
import { ChunkedDownloadService } from './chunked_download_service';
import { HlsDownloadService } from './hls_download_service';
import { isPlainName, readTask } from './task_list';
import { formatSpeed, type Transfer } from './transfer';

export interface FilmTools {
  data: DataDirectory;
  http: HttpClient;
  parts: PartLoader;
  published: PublishedPlaylists;
}

interface FilmRun {
  servers: ContentServers;
  signal: AbortSignal;
  /** Changes these fields of the task. */
  put: (fields: Partial<VideoDownloadTask>) => void;
  /** The file is there, and only has to be decrypted. */
  onFetched: () => void;
}

const directory = '/external';
/** Films are gathered beside those that are whole: whoever empties the cache takes nothing from them. */
const unfinished = 'part_';
const record = 'task.json';
/** Progress is told at most so often. */
const progressEvery = 500;
const coverTimeout = 15_000;

const streamOf = ({ video_url }: VideoDownloadTask) => (video_url.startsWith('m3u8:') ? video_url.slice(5) : undefined);

/** Whether the film comes in segments. */
export const isStream = (task: VideoDownloadTask): boolean => streamOf(task) !== undefined;

/** The films of the queue on the disk: fetched with their covers, found again, and removed. */
export class FilmFiles {
  private readonly hls: HlsDownloadService;
  private readonly files: ChunkedDownloadService;

  constructor(private readonly tools: FilmTools) {
    const { data, http, parts, published } = tools;
    this.hls = new HlsDownloadService(published, parts);
    this.files = new ChunkedDownloadService(data, http);
  }

  set pace(pace: TransferPace) {
    this.files.pace = pace;
  }

  /** Answers where the film lies once it is whole. */
  async fetch(task: VideoDownloadTask, run: FilmRun): Promise<Partial<VideoDownloadTask>> {
    const { signal, put } = run;
    if (!(await this.has(task.cover_filename))) put({ cover_filename: await this.fetchCover(task, signal) });
    signal.throwIfAborted();
    const hash = streamOf(task);
    return hash === undefined ? this.fetchFile(task, run) : this.fetchStream(hash, run);
  }

  /** A host that was killed has left films half gathered. */
  removeUnfinished(): void {
    const place = this.tools.data.resolve(directory);
    for (const name of readdirSync(place))
      if (name.startsWith(unfinished)) rmSync(join(place, name), { recursive: true, force: true });
  }

  /** A film in segments carries its own record, and outlives a damaged list. */
  async sign(task: VideoDownloadTask): Promise<void> {
    const hash = streamOf(task);
    if (hash === undefined) return;
    await writeFile(join(this.tools.data.resolve(`${directory}/hls_${hash}`), record), JSON.stringify(task));
  }

  /** The films that carry their record. */
  async signed(): Promise<VideoDownloadTask[]> {
    const place = this.tools.data.resolve(directory);
    const read = async (name: string) => readTask(JSON.parse(await readFile(join(place, name, record), 'utf8')));
    const tasks = (await readdir(place)).map((name) => read(name).catch(() => undefined));
    return (await Promise.all(tasks)).filter((task) => task !== undefined);
  }

  /** Brings a segment of a film that lies in this directory once more: it is damaged, or gone. */
  mend(directory: string, at: number, servers: ContentServers): Promise<Uint8Array> {
    return this.hls.mend({ hash: basename(directory).replace(/^hls_/, ''), servers, directory }, at);
  }

  /** Whatever a download of this task may have left, finished or not. */
  async remove(task: VideoDownloadTask): Promise<void> {
    const { id, video_url } = task;
    const hash = streamOf(task);
    const names = ['.png', '.m3u8', '.mp4', '.mp4.part', '.dat'].map((ending) => id + ending);
    if (hash !== undefined && isPlainName(hash)) names.push(`hls_${hash}`);
    else await this.files.forget(video_url, `${directory}/${id}.dat`);
    for (const name of names)
      await rm(this.tools.data.resolve(`${directory}/${name}`), { recursive: true, force: true });
  }

  private async fetchStream(hash: string, { servers, signal, put }: FilmRun) {
    if (!isPlainName(hash)) throw new Error('The hash names no directory');
    const { data } = this.tools;
    const target = `${directory}/hls_${hash}`;
    await this.hls.download(
      { hash, servers, working: data.resolve(`${directory}/${unfinished}${hash}`), directory: data.resolve(target) },
      { signal, onProgress: progressOf(put) },
    );
    return { video_filename: `${target}/index.m3u8`, size: await this.sizeOf(target) };
  }

  /** The file comes encrypted under a key that is its own name. */
  private async fetchFile({ id, video_url }: VideoDownloadTask, { signal, put, onFetched }: FilmRun) {
    const { data } = this.tools;
    const [source, target] = [`${directory}/${id}.dat`, `${directory}/${id}.mp4`];
    await this.files.download(video_url, source, { signal, onProgress: progressOf(put) });
    onFetched();
    put({ process: 0, state: '合成中' });
    const key = video_url.replace(/^.*\//, '').split('.')[0]!;
    let told = 0;
    await decryptFile(Buffer.from(key), data.resolve(source), data.resolve(target), {
      signal,
      onProgress(part, total) {
        if (Date.now() - told < progressEvery * 2) return;
        told = Date.now();
        put({ process: part / total, state: `合成中${Math.round((part / total) * 100)}%` });
      },
    }).catch(async (error: unknown) => {
      // What cannot be decrypted is fetched anew by the next try.
      if (!signal.aborted && !isDiskFull(error)) await rm(data.resolve(source), { force: true });
      throw error;
    });
    await rm(data.resolve(source), { force: true });
    return { video_filename: target, size: (await stat(data.resolve(target))).size };
  }

  /** Empty when there is none to be had: the film is worth having all the same. */
  private async fetchCover({ id, cover_url }: VideoDownloadTask, signal: AbortSignal): Promise<string> {
    try {
      const timeouts = { connect: coverTimeout, total: coverTimeout };
      const { status, bytes } = await this.tools.http.request(
        { url: cover_url, answer: 'bytes', timeouts },
        { signal },
      );
      if (status !== 200 || !bytes) return '';
      const path = `${directory}/${id}.png`;
      await writeFile(this.tools.data.resolve(path), decryptBlock({ data: bytes, ...pictureKey(cover_url) }));
      return path;
    } catch {
      return '';
    }
  }

  private async has(path: string): Promise<boolean> {
    return path !== '' && (await stat(this.tools.data.resolve(path)).catch(() => null)) !== null;
  }

  private async sizeOf(path: string): Promise<number> {
    const place = this.tools.data.resolve(path);
    const sizes = (await readdir(place)).map(async (name) => (await stat(join(place, name))).size);
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  }
}

function progressOf(put: FilmRun['put']): Transfer['onProgress'] {
  let told = 0;
  return (received, total, speed) => {
    if (Date.now() - told < progressEvery) return;
    told = Date.now();
    const { formatFileSize: size } = FormatUtils;
    put({
      process: Math.min(1, received / Math.max(1, total)),
      state: `${size(received)}/${size(total)} (${formatSpeed(speed)})`,
    });
  };
}
