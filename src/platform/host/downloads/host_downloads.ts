/*
 * Keeps the queue of downloads, works through it from the front and stores it so that it survives
 * the end of the host. The task list is never changed in place: each change puts a new array
 * there, counts it and wakes the watchers. Changes made from outside also start the worker and
 * save the list. The worker needs servers, so nothing is fetched before `configure`, and whatever
 * reads or edits the queue first waits until the stored list is loaded. Each running task has an
 * entry with its abort controller and a promise that settles when it has fully ended.
 */
import { EventEmitter, once } from 'node:events';
import {
  type DownloadSettings,
  DownloadState,
  type Downloads,
  type NewDownload,
  type QueueMove,
  usualDownloadSettings,
  type VideoDownloadTask,
} from '../../contract/downloads';
import type { Preferences } from '../../contract/storage';
import { isDiskFull } from '../storage/disk_full';
import { FilmFiles, type FilmTools, isStream } from './film_files';
import { OfflineHlsServer } from './offline_hls_server';
import { isPlainName, newTask, StoredTasks } from './task_list';
import { hostEnds } from './transfer';

interface Tools extends FilmTools {
  preferences: Preferences;
  /** Hears of what is nobody's answer. */
  tell: (problem: unknown) => void;
}

/**
 * An entry stays in the map after its abort until the work has really ended, and holds its place
 * among the concurrent downloads so long.
 */
interface Run {
  cancel: AbortController;
  ended: Promise<void>;
  /** The file is there, and only has to be decrypted. */
  isFetched?: boolean;
}

const { queued, running, done, paused, failed } = DownloadState;
const settingsKey = 'download_settings';
const isWaiting = ({ state_code }: VideoDownloadTask) => state_code === queued || state_code === running;

/** What came of a stream goes with the run that fetched it; a file goes on where it broke off. */
const kept = (task: VideoDownloadTask) => (isStream(task) ? { process: 0 } : {});

/** The queue of downloads, and who works on it. */
export class HostDownloads implements Downloads {
  readonly offline = new OfflineHlsServer(async (directory, at) =>
    this.servers ? this.films.mend(directory, at, this.servers) : undefined,
  );
  private tasks: VideoDownloadTask[] = [];
  private readonly stored: StoredTasks;
  private readonly ready: Promise<void>;
  private readonly films: FilmFiles;
  /**
   * Every waiting watcher adds a listener, so the usual limit, above which Node warns, is lifted.
   */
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
    const { preferences, tell } = tools;
    this.stored = new StoredTasks(preferences, tell);
    this.films = new FilmFiles(tools);
    // This has to come before any run can start, since it deletes every directory that is still
    // being gathered.
    this.films.removeUnfinished();
    // A failed load is told but does not reject, so the other methods go on with whatever was
    // loaded.
    this.ready = this.load().catch(tell);
  }

  async close(): Promise<void> {
    // Set before the runs are stopped, or each one that ends would start the next.
    this.isClosed = true;
    await this.stop([...this.runs.keys()], hostEnds);
  }

  async watch({ signal, onChange }: Parameters<Downloads['watch']>[0]): Promise<void> {
    await this.ready;
    // -1 differs from any count, so the first call comes at once. If the count goes from 4 to 7
    // while `onChange` is busy, one further call follows with the newest list. No await lies
    // between the comparison and the listening, so no change slips through. An abort rejects
    // `once`, which is swallowed, and the loop ends.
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
    // Cleared before it is returned, so of several callers only the first gets the text.
    this.untold = '';
    return text;
  }

  async configure({ servers, pace }: Parameters<Downloads['configure']>[0]): Promise<void> {
    this.servers = servers;
    if (pace) this.films.pace = pace;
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
    // A higher limit takes effect at once. A lower one stops nothing that runs and only keeps new
    // downloads from starting.
    this.work();
    await this.tools.preferences.set(settingsKey, JSON.stringify(this.chosen));
  }

  async add(wanted: NewDownload): Promise<boolean> {
    await this.ready;
    // The id becomes part of file names, so anything but a plain name is refused, just as one that
    // is already in the queue.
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
    // The aborted runs are still in the map here, because they end later; this is how `isFetched`
    // can still be read. Streams fall back to 0, files keep their progress.
    await this.edit(
      (task) => ids.includes(task.id) && isWaiting(task),
      (task) => ({
        state_code: paused,
        state: this.runs.get(task.id)?.isFetched ? '下载完毕，待合成' : '已暂停',
        ...kept(task),
      }),
    );
  }

  async remove(ids: string[]): Promise<string[]> {
    await this.ready;
    // What still waits would be taken up as soon as the one before it has stopped.
    await this.pause(ids);
    // Files are deleted only after the runs have ended, or a late write could bring them back.
    await this.stop(ids);
    const left: string[] = [];
    for (const task of this.tasks.filter(({ id }) => ids.includes(id)))
      await this.films.remove(task).catch((error: unknown) => {
        this.tools.tell(error);
        left.push(task.id);
      });
    // A task whose files could not be removed stays in the queue, so that removing it can be tried
    // again.
    await this.replace(this.tasks.filter(({ id }) => !ids.includes(id) || left.includes(id)));
    return left;
  }

  async move(id: string, way: QueueMove): Promise<void> {
    await this.ready;
    const from = this.tasks.findIndex((task) => task.id === id);
    const task = this.tasks[from];
    if (!task) return;
    // Places are counted in the list without the task. For ABCDE with C the first queued one, E to
    // the top goes to index 2 and gives ABECD, while A down goes to 1 and gives BACDE. The clamp
    // below turns a move beyond either end into no move.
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
    const stands = (task: VideoDownloadTask) => isWaiting(task) && !(task.state_code === running && isStream(task));
    const ids = this.tasks.filter(stands).map(({ id }) => id);
    // Noted before the pause, because pausing saves the list and `save` looks at this set.
    for (const id of ids) this.pausedBySystem.add(id);
    await this.pause(ids);
  }

  async resumeAfterBackground(): Promise<void> {
    await this.ready;
    // Only what is still paused comes back; a task that was removed or resumed meanwhile is left
    // alone.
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

  /** Where the list was damaged, the films that are whole speak for themselves. */
  private async load(): Promise<void> {
    this.chosen = { ...usualDownloadSettings, ...(await this.storedSettings()) };
    const { tasks, isDamaged } = await this.stored.loadVideoDownloadTasks();
    const then = this.chosen.autoDownload
      ? { state_code: queued, state: '排队中' }
      : { state_code: paused, state: '已暂停' };
    this.tasks = tasks.map((task) => (isWaiting(task) ? { ...task, ...then, ...kept(task) } : task));
    if (!isDamaged) return;
    // An entry of the list wins over the record beside the film, so no id appears twice.
    const known = new Set(this.tasks.map(({ id }) => id));
    this.tasks = [...this.tasks, ...(await this.films.signed()).filter(({ id }) => !known.has(id))];
    this.untold = '下载列表曾损坏，已恢复可以播放的视频，未完成的请重新下载';
    await this.save();
  }

  private async storedSettings(): Promise<Partial<DownloadSettings>> {
    try {
      // A stored `null` parses to null and becomes an empty object; text that is no JSON ends in
      // the catch. Either way the usual settings remain.
      return JSON.parse(String(await this.tools.preferences.get(settingsKey))) ?? {};
    } catch {
      return {};
    }
  }

  /** What only stands because nobody looks is stored as waiting: the host may end before anybody looks again. */
  private save(): Promise<void> {
    // Only the stored copy says queued; in memory the task remains paused.
    const stands = ({ id, state_code }: VideoDownloadTask) => state_code === paused && this.pausedBySystem.has(id);
    return this.stored.saveVideoDownloadTasks(
      this.tasks.map((task) => (stands(task) ? { ...task, state_code: queued } : task)),
    );
  }

  private async replace(tasks: VideoDownloadTask[]): Promise<void> {
    this.tasks = tasks;
    this.tell();
    // Comes before the save, so that a task started here is already stored as running.
    this.work();
    await this.save();
  }

  private async edit(
    test: (task: VideoDownloadTask) => boolean,
    next: (task: VideoDownloadTask) => Partial<VideoDownloadTask>,
  ): Promise<void> {
    // Where no task matches, nobody is told and nothing is written.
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
        // The place is given back only after the run's last save, and then the next task is looked
        // for.
        this.runs.delete(id);
        this.work();
      });
    this.runs.set(id, { cancel, ended });
    // Calls itself until the places are full or nothing is queued; each round adds a run, so it
    // comes to an end.
    this.work();
  }

  /** Resolves when nothing more comes for these tasks. */
  private async stop(ids: readonly string[], why?: Error): Promise<void> {
    const runs = ids.map((id) => this.runs.get(id));
    // All are aborted before any is awaited, so they wind down together. Ids without a run are
    // passed over.
    for (const run of runs) run?.cancel.abort(why);
    await Promise.all(runs.map((run) => run?.ended));
  }

  private async fetch(id: string, signal: AbortSignal): Promise<void> {
    // Other changes of the task may come meanwhile: only these fields are this run's.
    const put = (fields: Partial<VideoDownloadTask>) => {
      // After an abort the run may change nothing, or its last progress or failure would overwrite
      // the state that a pause has set.
      if (signal.aborted) return;
      this.tasks = this.tasks.map((task) => (task.id === id ? { ...task, ...fields } : task));
      this.tell();
    };
    const task = this.tasks.find((one) => one.id === id)!;
    put({ state_code: running, state: '开始下载', process: 0 });
    const onFetched = () => {
      this.runs.get(id)!.isFetched = true;
    };
    try {
      const found = await this.films.fetch(task, { servers: this.servers!, signal, put, onFetched });
      put({ ...found, state_code: done, state: '下载成功', process: 1 });
      // Looked up again, because `put` replaces the task object and `task` still shows the state
      // before the download.
      const whole = this.tasks.find((one) => one.id === id);
      if (whole) await this.films.sign(whole).catch(this.tools.tell);
    } catch (error) {
      // An aborted run gets here too, but then `put` does nothing. A real failure is shown in the
      // task and not passed to `tell`.
      put({ state_code: failed, state: isDiskFull(error) ? '存储空间不足' : '下载失败', process: 0 });
    }
    await this.save();
  }
}
