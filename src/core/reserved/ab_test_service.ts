/*
 * Registers a fixed list of experiments and loads this installation's id and its stored groups.
 * `initialize` does this in order: id, groups, experiments. The id and the groups come from
 * storage, while the experiments are built from the list in the code. An experiment works out
 * whether it is active from the clock at the moment it is asked.
 */
import { LocalStorage } from '@/core/storage/local_storage';
import { appLog } from '@/core/utils/log_service';
import type { JsonObject } from '@/domain/parse';
import { host } from '@/platform/host';
import { localTimestamp } from '../services/monitoring/local_timestamp';

type ABTestGroup = 'control' | 'experiment';

const userKey = 'ab_test_user_id';
const groupPrefix = 'ab_group_';

interface Experiment {
  id: string;
  name: string;
  description: string;
  /** The share of people meant for the experiment group. */
  experimentRatio?: number;
  /**
   * Only reported by `toJson`; it has no say in `isActive`.
   */
  enabled?: boolean;
  /** Milliseconds since the epoch. */
  startTime?: number;
  endTime?: number;
}

class ABTestExperiment {
  constructor(private readonly about: Experiment) {}

  get id(): string {
    return this.about.id;
  }

  /** Only the dates decide. */
  get isActive(): boolean {
    // A missing date leaves that side open, so an experiment without dates is active at any time.
    // Both ends count as inside.
    const { startTime = Number.NEGATIVE_INFINITY, endTime = Number.POSITIVE_INFINITY } = this.about;
    const now = Date.now();
    return startTime <= now && now <= endTime;
  }

  toJson(): JsonObject {
    // An experiment that leaves them out is reported with a ratio of 0.5 and as enabled; missing
    // dates become null.
    const { id, name, description, experimentRatio = 0.5, enabled = true, startTime, endTime } = this.about;
    const timestamp = (time: number | undefined) => (time === undefined ? null : localTimestamp(time));
    const dates = { startTime: timestamp(startTime), endTime: timestamp(endTime) };
    return { id, name, description, experimentRatio, enabled, ...dates, isActive: this.isActive };
  }
}

/**
 * `new Date` counts months from 0, so 1 is February and 2 is March, each at midnight local time.
 */
const defaultExperiments: readonly Experiment[] = [
  {
    id: 'ios_video_optimization',
    name: 'iOS 视频播放优化',
    description: '启动速度优化 + 智能缓存 + 自适应码率 + 智能预加载',
    startTime: new Date(2026, 1, 2).getTime(),
    endTime: new Date(2026, 2, 2).getTime(),
  },
  { id: 'ios_startup_optimization', name: '启动速度优化', description: '缓冲参数优化' },
  { id: 'ios_smart_cache', name: '智能缓存系统', description: 'NSURLCache + 设备自适应' },
  { id: 'ios_adaptive_bitrate', name: '自适应码率', description: '根据网络自动切换清晰度' },
  { id: 'ios_smart_preload', name: '智能预加载', description: '预测性视频预加载' },
];

/** Which experiments there are and to which groups this installation belongs. Nothing assigns groups yet. */
export class ABTestService {
  static readonly instance = new ABTestService();

  /**
   * By experiment id, without the prefix used in storage.
   */
  readonly groups = new Map<string, ABTestGroup>();
  readonly experiments = new Map<string, ABTestExperiment>();
  /** The same in every run of this installation. */
  userId: string | undefined;
  private initialized = false;

  /** May be tried again when it fails. */
  async initialize(): Promise<void> {
    if (this.initialized) return;
    this.userId = await this.loadUserId();
    await this.loadGroups();
    for (const about of defaultExperiments) this.registerExperiment(new ABTestExperiment(about));
    appLog(`[ABTest] 注册了 ${this.experiments.size} 个实验`);
    // Set only after the steps that can fail, so a failed run can be repeated: a stored id is read
    // back and the maps overwrite their entries.
    this.initialized = true;
    appLog(`[ABTest] 初始化完成，用户ID: ${this.userId}`);
  }

  registerExperiment(experiment: ABTestExperiment): void {
    this.experiments.set(experiment.id, experiment);
  }

  private async loadUserId(): Promise<string> {
    const stored = await LocalStorage.get(userKey);
    if (stored !== null) return stored;
    const made = `${Date.now()}_${Math.floor(Math.random() * 999_999)}`;
    // Saved before it is handed out; if saving fails, `initialize` fails too instead of going on
    // with an id that the next run would not know.
    await LocalStorage.save(userKey, made);
    return made;
  }

  private async loadGroups(): Promise<void> {
    // `ab_group_ios_smart_cache` with the value `experiment` becomes `ios_smart_cache` in the
    // experiment group. Another string counts as control; a value that is no string is skipped.
    for (const [key, value] of Object.entries(await host.preferences.all(groupPrefix)))
      if (typeof value === 'string')
        this.groups.set(key.slice(groupPrefix.length), value === 'experiment' ? 'experiment' : 'control');
    appLog(`[ABTest] 加载分组缓存: ${this.groups.size} 个实验`);
  }
}
