/*
 * Loads the videos of one channel module page by page and keeps a heading for them, made of the
 * module's name and a count label. The `PagedList` asks `load` for its pages, and an answer may
 * also bring a newer name and total. The subscription to the list rebuilds the label from the
 * list's state and the stored total, so `load` stores the total before it hands over the items.
 */
import { OtherAPI } from '@/core/services/api/api_other';
import { Store } from '@/core/state/notifier';
import { rowsOf } from '@/core/utils/rows_of';
import { ChannelModule } from '@/domain/models/channel';
import type { VideoModel } from '@/domain/models/video';
import { isObject, looseObject } from '@/domain/parse';
import { whyNot } from '@/kit/paged/answer_page';
import { type PageAnswer, PagedList } from '@/kit/paged/paged_list';
import { videosOf } from '../widgets/videos_of';

/** The content is no longer there. */
export const takenDown = -4;

/** How many videos there are, as far as that is known; empty when there is nothing to say. */
export function countLabel(hasMore: boolean, loaded: number, total: number): string {
  // A known total wins over what is loaded: 20 loaded of 58 is labelled with 58. A total of 0
  // counts as unknown, and the loaded number is used instead.
  if (total > 0) return `共 ${total} 部`;
  if (loaded === 0) return '';
  return hasMore ? `已加载 ${loaded} 部` : `共 ${loaded} 部`;
}

/** The videos of one module, with its name and their number. */
export class ModuleVideosController extends Store<{ name: string; countLabel: string }> {
  readonly videos: PagedList<VideoModel>;
  private total: number;

  /** Takes `{ module }`, as the floor shows it. */
  constructor(args: unknown) {
    const given = looseObject(args).module;
    // The arguments come untyped; without a `module` object the empty module supplies id, name and
    // total.
    const { id, name, total } = isObject(given) ? (given as unknown as ChannelModule) : ChannelModule.empty;
    super({ name, countLabel: countLabel(true, 0, total) });
    this.total = total;
    // The first page is asked for without a cursor, which the default turns into page 1; later
    // cursors are page numbers.
    this.videos = new PagedList({ key: (video) => video.id, load: (page = 1) => this.load(id, page) });
    this.videos.subscribe(() => {
      const { items, ended } = this.videos.state;
      this.set({ countLabel: countLabel(!ended, items.length, this.total) });
    });
  }

  override dispose(): void {
    this.videos.dispose();
    super.dispose();
  }

  private async load(id: number, page: number): Promise<PageAnswer<VideoModel, number>> {
    const { code, data, error } = await OtherAPI.getChannelModuleVideos(id, page);
    if (code !== 1 || !isObject(data)) {
      return { failure: code === takenDown ? '内容已下架' : whyNot('视频加载失败', error) };
    }
    // A missing module is passed as null; when no row comes of it, the earlier name and total
    // stay.
    const [module] = rowsOf([data.module ?? null], ChannelModule.fromJson, '栏目');
    if (module) {
      this.total = module.total;
      this.set({ name: module.name });
    }
    return { items: videosOf(data), next: data.has_more === true ? page + 1 : undefined };
  }
}
