/*
 * Keeps the shelf, the text in the field and the word that counts, and owns the paged list that
 * loads by them. A change of shelf or a search writes the state first and then restarts the list,
 * whose load reads that state. Typing alone loads nothing.
 */
import { HapticService } from '@/core/services/device/haptic_service';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { type NovelListEntry, NovelRepository, NovelShelf } from '@/data/repositories/novel_repository';
import { PagedList } from '@/kit/paged/paged_list';

interface NovelHallState {
  shelf: NovelShelf;
  /** In the field. */
  text: string;
  /** What the chapters were searched for. */
  keyword: string;
}

const noBoard = '小说分类未配置，请先在后台社区分类中返回“小说”分类';

/** The chapters of one board, by shelf and word. */
export class NovelHallController extends Store<NovelHallState> {
  readonly entries = new PagedList<NovelListEntry>({
    key: ({ thread }) => thread.hash,
    load: async (cursor) => {
      try {
        // A board once found is kept for later pages and shelves; null or undefined is looked up
        // again at the next load.
        this.board ??= await NovelRepository.findBoard();
        if (!this.board) return { failure: noBoard };
        return await NovelRepository.fetchNovels({ ...this.state, board: this.board }, cursor);
      } catch (error) {
        appLog(`小说列表加载失败: ${error}`);
        return { failure: '小说内容加载失败，请稍后再试' };
      }
    },
  });

  constructor(
    private board: number | undefined,
    keyword = '',
  ) {
    super({ shelf: NovelShelf.all, text: keyword, keyword });
  }

  readonly type = (text: string): void => this.set({ text });

  /** What was typed is looked for there. */
  readonly switchShelf = (shelf: NovelShelf): void => {
    HapticService.selectionClick();
    this.set({ shelf });
    this.search();
  };

  readonly search = (text = this.state.text): void => {
    // Set before the restart, since the load takes its keyword from here. "长夜灯 " keeps its space
    // in the field and is searched as "长夜灯".
    this.set({ text, keyword: text.trim() });
    void this.entries.restart();
  };

  override dispose(): void {
    this.entries.dispose();
    super.dispose();
  }
}
