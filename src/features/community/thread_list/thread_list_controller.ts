import { reasonOf } from '@/core/errors/reason_of';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import {
  type Board,
  followBoard,
  hotBoard,
  mattersOf,
  ThreadListRepository,
  type ThreadPage,
} from '@/data/repositories/thread_list_repository';
import type { Thread } from '@/domain/models/community';
import type { User } from '@/domain/models/user';
import { PagedList } from '@/kit/paged/paged_list';

export interface ThreadRow {
  thread: Thread;
  isPinned: boolean;
}

interface ThreadListState {
  /** Whom the viewer follows; on their own board only. */
  followed: readonly User[] | undefined;
  /** Where the advertisements of this list begin. */
  adSeed: number;
}

const { instance: lists } = ThreadListRepository;

/** How old a first page may be before it is looked at again, in milliseconds. */
const freshFor = (board: Board): number => (board === hotBoard ? 0 : typeof board === 'number' ? 180_000 : 30_000);

const rowsOf = ({ pinned, threads }: ThreadPage): ThreadRow[] => [
  ...pinned.map((thread) => ({ thread, isPinned: true })),
  ...threads.map((thread) => ({ thread, isPinned: false })),
];

const key = ({ thread }: ThreadRow) => thread.hash;

/** One board: what is at hand shows at once, and is looked at again behind it when it has grown old. */
export class ThreadListController extends Store<ThreadListState> {
  readonly rows: PagedList<ThreadRow>;
  /** The page that was last asked for behind an older one. */
  private renewed: ThreadPage | undefined;

  constructor(private readonly board: Board) {
    super({ followed: undefined, adSeed: 0 });
    this.rows = new PagedList({ key, load: (cursor) => this.load(cursor), shows: mattersOf(board) });
  }

  /** What is kept no longer counts. */
  readonly forget = (): void => lists.boards.forget(this.board);

  readonly reload = (): void => {
    this.forget();
    void this.rows.refresh();
  };

  override dispose(): void {
    this.rows.dispose();
    super.dispose();
  }

  private async load(cursor: number | undefined) {
    try {
      const page = cursor === undefined ? await this.first() : await lists.fetchPage(this.board, cursor);
      return { items: rowsOf(page), next: page.next, goesOn: page.next !== undefined };
    } catch (error) {
      return { failure: `加载失败：${reasonOf(error)}` };
    }
  }

  private async first(): Promise<ThreadPage> {
    this.set({ adSeed: Math.floor(Math.random() * 100) });
    const above = this.board === followBoard && this.loadFollowed();
    const kept = lists.boards.read(this.board);
    if (kept && kept.value !== this.renewed && kept.age >= freshFor(this.board)) void this.renew(kept.value);
    if (kept) return kept.value;
    const [page] = await Promise.all([lists.boards.refresh(this.board), above]);
    return page;
  }

  /** Puts newer threads in the place of the old ones; whoever has read on by then keeps their order. */
  private async renew(old: ThreadPage): Promise<void> {
    try {
      const fresh = await lists.boards.refresh(this.board);
      this.renewed = fresh;
      if (this.disposed) return;
      const rows = new Map(rowsOf(fresh).map((row) => [key(row), row]));
      const isOther = [...rows.keys()].join() !== rowsOf(old).map(key).join();
      if (isOther && this.rows.state.items.length <= rowsOf(old).length) void this.rows.refresh();
      else this.rows.replace((row) => rows.get(key(row)) ?? row);
    } catch (error) {
      appLog(`静默刷新失败: ${error}`);
    }
  }

  private async loadFollowed(): Promise<void> {
    try {
      this.set({ followed: await lists.followed.get('all') });
    } catch (error) {
      appLog(`关注列表加载失败: ${error}`);
    }
  }
}
