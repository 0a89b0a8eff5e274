import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { KxDialog } from '../dialogs/kx_dialog';
import type { PagedList } from '../paged/paged_list';
import { ToastService } from '../toast/toast_service';

export type RowKey = string | number;

interface ChoiceState<Key extends RowKey> {
  /** Rows carry check marks, and a tap on one chooses it. */
  editing: boolean;
  chosen: ReadonlySet<Key>;
  /** The service is being asked to remove something. */
  busy: boolean;
}

/** Why not everything was removed, and what is gone all the same. */
export interface NotRemoved<Key extends RowKey> {
  failure: string;
  removed?: readonly Key[];
}

interface ChoiceOptions<Key extends RowKey> {
  /** Where the rows stand, under the same keys. Rows that follow a store of their own leave by themselves. */
  list?: Pick<PagedList<unknown>, 'removeKeys' | 'clear' | 'refresh' | 'subscribe'> & {
    state: { items: readonly unknown[] };
  };
  /** Removes them at the service; undefined when all are gone. */
  remove: (keys: Key[]) => Promise<NotRemoved<Key> | undefined>;
  question: (count: number) => string;
  /** What a removal is called. */
  label?: string;
  /** Without it there is no "一键清空". */
  clear?: { question: string; run: () => Promise<NotRemoved<Key> | undefined> };
}

/** The rows of a list that a person marks in order to remove them. */
export class Choice<Key extends RowKey = number> extends Store<ChoiceState<Key>> {
  constructor(readonly options: ChoiceOptions<Key>) {
    super({ editing: false, chosen: new Set(), busy: false });
  }

  get label(): string {
    return this.options.label ?? '删除';
  }

  get canClear(): boolean {
    return this.options.clear !== undefined;
  }

  readonly edit = (editing: boolean): void => {
    if (!this.state.busy) this.set({ editing, chosen: new Set() });
  };

  readonly toggle = (key: Key): void => {
    if (this.state.busy) return;
    const chosen = new Set(this.state.chosen);
    if (!chosen.delete(key)) chosen.add(key);
    this.set({ chosen });
  };

  readonly removeChosen = async (): Promise<void> => {
    const keys = [...this.state.chosen];
    const { question, remove } = this.options;
    if (keys.length === 0 || !(await this.agrees(question(keys.length), this.label))) return;
    const rest = await this.work(this.label, () => remove(keys));
    this.drop(rest ? (rest.removed ?? []) : keys);
  };

  readonly clearAll = async (): Promise<void> => {
    const { clear, list } = this.options;
    if (!clear || !(await this.agrees(clear.question, '清空'))) return;
    if (await this.work('清空', clear.run)) return;
    this.set({ editing: false, chosen: new Set() });
    list?.clear();
    void list?.refresh();
  };

  private async agrees(text: string, yes: string): Promise<boolean> {
    if (this.state.busy) return false;
    const agreed = await KxDialog.ask({ text, yes });
    return agreed && !this.state.busy && !this.disposed;
  }

  private async work(
    label: string,
    run: () => Promise<NotRemoved<Key> | undefined>,
  ): Promise<NotRemoved<Key> | undefined> {
    this.set({ busy: true });
    const rest = await run().catch((error: unknown) => {
      appLog(`[Choice] ${label}失败: ${error}`);
      return { failure: '网络异常，请稍后重试' };
    });
    this.set({ busy: false });
    if (rest) ToastService.error([`${label}失败`, rest.failure].filter(Boolean).join('，'));
    return rest;
  }

  private drop(keys: readonly Key[]): void {
    if (keys.length === 0) return;
    const { list } = this.options;
    const gone = new Set<RowKey>(keys);
    list?.removeKeys(gone);
    const chosen = new Set([...this.state.chosen].filter((key) => !gone.has(key)));
    this.set({ chosen, editing: list?.state.items.length !== 0 });
  }
}
