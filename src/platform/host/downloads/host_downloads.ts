import { EventEmitter, once } from 'node:events';
import { readdirSync, rmSync } from 'node:fs';
import { readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { FormatUtils } from '@/core/utils/format_utils';
import { pictureKey } from '@/domain/protected_picture';
import {
  type DownloadSettings,
  DownloadState,
  type Downloads,
  type NewDownload,
  type QueueMove,
  usualDownloadSettings,
  type VideoDownloadTask,
} from '../../contract/downloads';
import type { HttpClient } from '../../contract/http';
import type { Settings } from '../../contract/settings';
import type { Preferences } from '../../contract/storage';
import { decryptBlock } from '../ciphers/decrypt_block';
import { decryptFile } from '../ciphers/decrypt_file';
import type { PartLoader } from '../playback/part_loader';
import type { DataDirectory } from '../storage/data_directory';
import { isDiskFull } from '../storage/disk_full';
import { ChunkedDownloadService } from './chunked_download_service';
import { HlsDownloadService } from './hls_download_service';
import { OfflineHlsServer } from './offline_hls_server';
import { isPlainName, newTask, readTask, StoredTasks } from './task_list';
import { formatSpeed, type Transfer } from './transfer';

interface Tools {
  data: DataDirectory;
  http: HttpClient;
  parts: PartLoader;
  settings: Settings;
  preferences: Preferences;
  /** Hears of what is nobody's answer. */
  tell: (problem: unknown) => void;
}

interface Run {
  cancel: AbortController;
  ended: Promise<void>;
  /** The file is there, and only has to be decrypted. */
  isFetched?: boolean;
}

const { queued, running, done, paused, failed } = DownloadState;
const directory = '/external';
const record = 'task.json';
const settingsKey = 'download_settings';
const streamOf = ({ video_url }: VideoDownloadTask) => (video_url.startsWith('m3u8:') ? video_url.slice(5) : undefined);
const isWaiting = ({ state_code }: VideoDownloadTask) => state_code === queued || state_code === running;
/** Progress is told at most so often. */
const progressEvery = 500;
const coverTimeout = 15_000;

/** The queue of downloads, and who works on it. */
export class HostDownloads implements Downloads {
  readonly offline = new OfflineHlsServer();
  private tasks: VideoDownloadTask[] = [];
  private readonly stored: StoredTasks;
  private readonly ready: Promise<void>;
  private readonly hls: HlsDownloadService;
  private readonly files: ChunkedDownloadService;
  private readonly news = new EventEmitter().setMaxListeners(0);
  private changes = 0;
  private servers: Parameters<Downloads['configure']>[0]['servers'] | undefined;
  /** What comes now, by the task's id. */
  private readonly runs = new Map<string, Run>();
  private chosen = usualDownloadSettings;
  private readonly pausedBySystem = new Set<string>();
  private isClosed = false;
  private untold = '';

  constructor(private readonly tools: Tools) {
    const { data, http, parts, settings, preferences, tell } = tools;
    this.stored = new StoredTasks(preferences, tell);
    this.hls = new HlsDownloadService(http, parts, settings);
    this.files = new ChunkedDownloadService(data, http);
    // A host that was killed has left films half gathered.
    const temporary = data.resolve('/temporary');
    for (const name of readdirSync(temporary))
      if (name.startsWith('hls_')) rmSync(join(temporary, name), { recursive: true, force: true });
    this.ready = this.load().catch(tell);
  }

  async close(): Promise<void> {
    this.isClosed = true;
    await this.stop([...this.runs.keys()]);
  }

  async watch({ signal, onChange }: Parameters<Downloads['watch']>[0]): Promise<void> {
    await this.ready;
    for (let seen = -1; !signal?.aborted; ) {
      if (seen === this.changes) await once(this.news, 'change', { signal }).catch(() => {});
      else {
        seen = this.changes;
        await onChange(this.tasks);
      }
    }
  }

  async notice(): Promise<string> {
    await this.ready;
    const text = this.untold;
    this.untold = '';
    return text;
  }

  async configure({ servers, pace }: Parameters<Downloads['configure']>[0]): Promise<void> {
    this.servers = servers;
    if (pace) this.files.pace = pace;
    await this.ready;
    this.work();
  }

  async settings(): Promise<DownloadSettings> {
    await this.ready;
    return this.chosen;
  }

  async change(settings: Partial<DownloadSettings>): Promise<void> {
    await this.ready;
    this.chosen = { ...this.chosen, ...settings };
    this.work();
    await this.tools.preferences.set(settingsKey, JSON.stringify(this.chosen));
  }

  async add(wanted: NewDownload): Promise<boolean> {
    await this.ready;
    if (!isPlainName(wanted.id) || this.tasks.some(({ id }) => id === wanted.id)) return false;
    await this.replace([...this.tasks, newTask(wanted)]);
    return true;
  }

  async resume(ids: string[]): Promise<void> {
    await this.ready;
    await this.edit(
      (task) => ids.includes(task.id) && !isWaiting(task),
      () => ({ state_code: queued, state: '排队中' }),
    );
  }

  async pause(ids: string[]): Promise<void> {
    await this.ready;
    // From here on the run says no more of its task.
    void this.stop(ids);
    await this.edit(
      (task) => ids.includes(task.id) && isWaiting(task),
      ({ id }) => ({ state_code: paused, state: this.runs.get(id)?.isFetched ? '下载完毕，待合成' : '已暂停' }),
    );
  }

  async remove(ids: string[]): Promise<string[]> {
    await this.ready;
    await this.stop(ids);
    const left: string[] = [];
    for (const task of this.tasks.filter(({ id }) => ids.includes(id)))
      await this.removeFiles(task).catch((error: unknown) => {
        this.tools.tell(error);
        left.push(task.id);
      });
    await this.replace(this.tasks.filter(({ id }) => !ids.includes(id) || left.includes(id)));
    return left;
  }

  async move(id: string, way: QueueMove): Promise<void> {
    await this.ready;
    const from = this.tasks.findIndex((task) => task.id === id);
    const task = this.tasks[from];
    if (!task) return;
    const others = this.tasks.toSpliced(from, 1);
    const places: Record<QueueMove, () => number> = {
      up: () => from - 1,
      down: () => from + 1,
      bottom: () => others.length,
      top() {
        const next = others.findIndex(({ state_code }) => state_code === queued);
        // Never further back than it was.
        return next < 0 ? from : Math.min(next, from);
      },
    };
    const to = Math.min(Math.max(0, places[way]()), others.length);
    if (to !== from) await this.replace(others.toSpliced(to, 0, task));
  }

  async pauseForBackground(): Promise<void> {
    await this.ready;
    // A film that comes in segments comes to its end.
    const stands = (task: VideoDownloadTask) =>
      isWaiting(task) && !(task.state_code === running && streamOf(task) !== undefined);
    const ids = this.tasks.filter(stands).map(({ id }) => id);
    for (const id of ids) this.pausedBySystem.add(id);
    await this.pause(ids);
  }

  async resumeAfterBackground(): Promise<void> {
    await this.ready;
    const ids = this.tasks.filter(({ id, state_code }) => this.pausedBySystem.has(id) && state_code === paused);
    this.pausedBySystem.clear();
    await this.resume(ids.map(({ id }) => id));
  }

  serve(path: string): Promise<string | null> {
    return this.offline.serveHlsDirectory(this.tools.data.resolve(path));
  }

  async stopServing(): Promise<void> {
    this.offline.clear();
  }

  // ---------- The queue ----------

  /** Films that are whole carry their own record, and outlive a damaged list. */
  private async load(): Promise<void> {
    this.chosen = { ...usualDownloadSettings, ...(await this.storedSettings()) };
    const { tasks, isDamaged } = await this.stored.loadVideoDownloadTasks();
    const then = this.chosen.autoDownload ? { state_code: queued, state: '排队中' } : { state_code: paused };
    this.tasks = tasks.map((task) => (isWaiting(task) ? { ...task, ...then } : task));
    if (!isDamaged) return;
    const place = this.tools.data.resolve(directory);
    for (const name of await readdir(place)) {
      const read = async () => readTask(JSON.parse(await readFile(join(place, name, record), 'utf8')));
      const task = await read().catch(() => undefined);
      if (task && !this.tasks.some(({ id }) => id === task.id)) this.tasks = [...this.tasks, task];
    }
    this.untold = '下载列表曾损坏，已恢复可以播放的视频，未完成的请重新下载';
    await this.save();
  }

  private async storedSettings(): Promise<Partial<DownloadSettings>> {
    try {
      return JSON.parse(String(await this.tools.preferences.get(settingsKey))) ?? {};
    } catch {
      return {};
    }
  }

  /** What only stands because nobody looks is stored as waiting: the host may end before anybody looks again. */
  private save(): Promise<void> {
    const stands = ({ id, state_code }: VideoDownloadTask) => state_code === paused && this.pausedBySystem.has(id);
    return this.stored.saveVideoDownloadTasks(
      this.tasks.map((task) => (stands(task) ? { ...task, state_code: queued } : task)),
    );
  }

  private async replace(tasks: VideoDownloadTask[]): Promise<void> {
    this.tasks = tasks;
    this.tell();
    this.work();
    await this.save();
  }

  private async edit(
    test: (task: VideoDownloadTask) => boolean,
    next: (task: VideoDownloadTask) => Partial<VideoDownloadTask>,
  ): Promise<void> {
    if (this.tasks.some(test))
      await this.replace(this.tasks.map((task) => (test(task) ? { ...task, ...next(task) } : task)));
  }

  private tell(): void {
    this.changes++;
    this.news.emit('change');
  }

  // ---------- The worker ----------

  private work(): void {
    if (this.runs.size >= this.chosen.maxConcurrent || !this.servers || this.isClosed) return;
    // One that was stopped and is wanted again has to come to its end first.
    const task = this.tasks.find(({ id, state_code }) => state_code === queued && !this.runs.has(id));
    if (!task) return;
    const { id } = task;
    const cancel = new AbortController();
    const ended = this.fetch(id, cancel.signal)
      .catch(this.tools.tell)
      .then(() => {
        this.runs.delete(id);
        this.work();
      });
    this.runs.set(id, { cancel, ended });
    this.work();
  }

  /** Resolves when nothing more comes for these tasks. */
  private async stop(ids: readonly string[]): Promise<void> {
    const runs = ids.map((id) => this.runs.get(id));
    for (const run of runs) run?.cancel.abort();
    await Promise.all(runs.map((run) => run?.ended));
  }

  private async fetch(id: string, signal: AbortSignal): Promise<void> {
    // Other changes of the task may come meanwhile: only these fields are this run's.
    const put = (fields: Partial<VideoDownloadTask>) => {
      if (signal.aborted) return;
      this.tasks = this.tasks.map((task) => (task.id === id ? { ...task, ...fields } : task));
      this.tell();
    };
    const task = this.tasks.find((one) => one.id === id)!;
    put({ state_code: running, process: 0 });
    try {
      if (!(await this.has(task.cover_filename))) put({ cover_filename: await this.downloadCover(task, signal) });
      signal.throwIfAborted();
      const hash = streamOf(task);
      const found =
        hash === undefined ? await this.fetchFile(task, signal, put) : await this.fetchStream(hash, signal, put);
      put({ ...found, state_code: done, state: '下载成功', process: 1 });
      if (hash !== undefined) await this.sign(id, hash).catch(this.tools.tell);
    } catch (error) {
      if (!signal.aborted) {
        this.tools.tell(error);
        put({ state_code: failed, state: isDiskFull(error) ? '存储空间不足' : '下载失败', process: 0 });
      }
    }
    await this.save();
  }

  private progress(put: (fields: Partial<VideoDownloadTask>) => void): Transfer['onProgress'] {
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

  private async fetchStream(hash: string, signal: AbortSignal, put: (fields: Partial<VideoDownloadTask>) => void) {
    if (!isPlainName(hash)) throw new Error('The hash names no directory');
    const { data } = this.tools;
    const target = `${directory}/hls_${hash}`;
    await this.hls.download(
      {
        hash,
        servers: this.servers!,
        working: data.resolve(`/temporary/hls_${hash}`),
        directory: data.resolve(target),
      },
      { signal, onProgress: this.progress(put) },
    );
    return { video_filename: `${target}/index.m3u8`, size: await this.sizeOf(target) };
  }

  /** The file comes encrypted under a key that is its own name. */
  private async fetchFile(
    { id, video_url }: VideoDownloadTask,
    signal: AbortSignal,
    put: (fields: Partial<VideoDownloadTask>) => void,
  ) {
    const { data } = this.tools;
    const [source, target] = [`${directory}/${id}.dat`, `${directory}/${id}.mp4`];
    await this.files.download(video_url, source, { signal, onProgress: this.progress(put) });
    this.runs.get(id)!.isFetched = true;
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
  private async downloadCover({ id, cover_url }: VideoDownloadTask, signal: AbortSignal): Promise<string> {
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

  // ---------- Files ----------

  private async sign(id: string, hash: string): Promise<void> {
    const task = this.tasks.find((one) => one.id === id);
    await writeFile(join(this.tools.data.resolve(`${directory}/hls_${hash}`), record), JSON.stringify(task ?? null));
  }

  private async has(path: string): Promise<boolean> {
    return path !== '' && (await stat(this.tools.data.resolve(path)).catch(() => null)) !== null;
  }

  private async sizeOf(path: string): Promise<number> {
    const place = this.tools.data.resolve(path);
    const sizes = (await readdir(place)).map(async (name) => (await stat(join(place, name))).size);
    return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  }

  /** Whatever a download of this task may have left, finished or not. */
  private async removeFiles(task: VideoDownloadTask): Promise<void> {
    const { id, video_url } = task;
    const hash = streamOf(task);
    const names = ['.png', '.m3u8', '.mp4', '.mp4.part', '.dat'].map((ending) => id + ending);
    if (hash !== undefined && isPlainName(hash)) names.push(`hls_${hash}`);
    else await this.files.forget(video_url, `${directory}/${id}.dat`);
    for (const name of names)
      await rm(this.tools.data.resolve(`${directory}/${name}`), { recursive: true, force: true });
  }
}
