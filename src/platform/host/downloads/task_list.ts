/*
 * Turns download tasks into stored text and back, checking each entry on the way in. Loading
 * parses the text, passes every entry through readTask and keeps those that hold up; if anything
 * is lost, the whole text is first copied to a second key, since the next save replaces the
 * original. Saves run one after another along a single promise chain.
 */
import type { NewDownload, VideoDownloadTask } from '../../contract/downloads';
import type { Preferences } from '../../contract/storage';

const key = 'video_download_task';

const texts = ['id', 'title', 'state', 'video_url', 'cover_url', 'video_filename', 'cover_filename'] as const;
const numbers = ['duration', 'process', 'size', 'state_code'] as const;

/** The order of the fields in the stored text. */
const taskOf = (values: Partial<VideoDownloadTask>): VideoDownloadTask => ({
  id: '',
  title: '',
  duration: 0,
  process: 0,
  state: '',
  video_url: '',
  cover_url: '',
  video_filename: '',
  cover_filename: '',
  islongvideo: false,
  size: 0,
  state_code: 0,
  ...values,
});

/** The hash names files and a directory. */
export const isPlainName = (name: string): boolean => name !== '' && !/[/\\\0]/.test(name) && !/^\.\.?$/.test(name);

export const newTask = (wanted: NewDownload): VideoDownloadTask => taskOf({ ...wanted, state: '尚未开始下载' });

/** Undefined for what is no task. */
export function readTask(value: unknown): VideoDownloadTask | undefined {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return undefined;
  const stored = value as Record<string, unknown>;
  // A missing field passes as well as null, since taskOf supplies a default for both; a wrong type
  // rejects the whole task.
  const isSound =
    texts.every((name) => stored[name] == null || typeof stored[name] === 'string') &&
    numbers.every((name) => stored[name] == null || typeof stored[name] === 'number') &&
    (stored.islongvideo == null || typeof stored.islongvideo === 'boolean');
  if (!isSound) return undefined;
  // Null must go, or it would overwrite the default: {id: "a", size: null, foo: 1} becomes a task
  // with size 0 and without foo.
  const known = Object.entries(stored).filter(([name, field]) => field !== null && name in taskOf({}));
  const task = taskOf(Object.fromEntries(known));
  // A task stored without an id has the default '' here, which isPlainName refuses.
  return isPlainName(task.id) ? task : undefined;
}

/** The queue on the disk. What cannot be read costs nobody the rest. */
export class StoredTasks {
  /**
   * The tail of the chain: each save waits for the one before, so an older list cannot overwrite a
   * newer one.
   */
  private saving: Promise<void> = Promise.resolve();

  constructor(
    private readonly preferences: Preferences,
    private readonly tell: (problem: unknown) => void,
  ) {}

  async loadVideoDownloadTasks(): Promise<{ tasks: VideoDownloadTask[]; isDamaged: boolean }> {
    const text = await this.preferences.get(key);
    if (typeof text !== 'string') return { tasks: [], isDamaged: false };
    try {
      const stored: unknown = JSON.parse(text);
      if (!Array.isArray(stored)) throw new TypeError('The downloads are no list');
      const tasks = stored.map(readTask).filter((task) => task !== undefined);
      // With three entries stored and two readable, the two are returned, and "Cannot read 1
      // downloads" is reported.
      const isDamaged = tasks.length < stored.length;
      if (isDamaged) await this.setAside(text, `${stored.length - tasks.length} downloads`);
      return { tasks, isDamaged };
    } catch (error) {
      await this.setAside(text, error);
      return { tasks: [], isDamaged: true };
    }
  }

  /** The saves keep their order; a full disk is no reason to stop downloading. */
  saveVideoDownloadTasks(tasks: readonly VideoDownloadTask[]): Promise<void> {
    // Made into text at once, so changes to the tasks while this save waits its turn do not slip
    // into it.
    const text = JSON.stringify(tasks);
    // The catch stands inside the chain: a failed save is reported, and the next one still runs.
    this.saving = this.saving.then(() => this.preferences.set(key, text)).catch(this.tell);
    return this.saving;
  }

  private async setAside(text: string, problem: unknown): Promise<void> {
    this.tell(problem instanceof Error ? problem : new Error(`Cannot read ${problem}`));
    await this.preferences.set(`${key}_damaged`, text).catch(() => {});
  }
}
