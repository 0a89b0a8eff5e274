import { appLog } from '../utils/log_service';

/** Work of the start that can wait until the home shell stands, one task after the other. */
export class DeferredTaskManager {
  static readonly instance = new DeferredTaskManager();
  readonly tasks: (() => Promise<unknown>)[] = [];
  private running = false;

  async executeAll(): Promise<void> {
    if (this.running || this.tasks.length === 0) return;
    this.running = true;
    appLog(`[启动优化] 开始执行 ${this.tasks.length} 个延迟任务`);
    for (const task of this.tasks.splice(0)) {
      try {
        await task();
      } catch (error) {
        appLog(`[启动优化] 延迟任务执行失败: ${error}`);
      }
    }
    this.running = false;
    appLog('[启动优化] 延迟任务执行完成');
  }
}
