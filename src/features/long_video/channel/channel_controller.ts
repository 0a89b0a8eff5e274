import { OpeningChannel } from '@/core/services/opening_channel';
import { Store } from '@/core/state/notifier';
import { rowsOf } from '@/core/utils/rows_of';
import { listUnder } from '@/domain/api_answer';
import { eachName } from '@/domain/identity';
import { Channel, ChannelModule } from '@/domain/models/channel';
import type { LongVideoCategory } from '@/domain/models/video';
import { looseInt, looseObject } from '@/domain/parse';
import { whyNot } from '@/kit/paged/answer_page';
import { type PageAnswer, PagedList } from '@/kit/paged/paged_list';
import { allTags } from './card_rows';

interface ChannelState {
  /** `allTags` first. */
  tags: readonly string[];
  selectedTag: string;
  /** Every choice of a tag begins a list of its own, also the same tag once more. */
  tagSelections: number;
  /** Chooses the advertisements between the floors; another one after every refresh. */
  seed: number;
}

/** The floors of one channel, and which of its tags is chosen. */
export class ChannelController extends Store<ChannelState> {
  readonly modules: PagedList<ChannelModule>;

  constructor(private readonly category: LongVideoCategory) {
    super({ tags: eachName([allTags, ...category.tags]), selectedTag: allTags, tagSelections: 0, seed: 0 });
    this.modules = new PagedList({ key: ({ id }) => id, load: (page = 1) => this.load(page) });
  }

  select(tag: string): void {
    this.set({ selectedTag: tag, tagSelections: this.state.tagSelections + 1 });
    if (tag === allTags) void this.modules.refresh();
  }

  override dispose(): void {
    this.modules.dispose();
    super.dispose();
  }

  private async load(page: number): Promise<PageAnswer<ChannelModule, number>> {
    const { refChannelId } = this.category;
    const { code, data, error } = await OpeningChannel.modules(refChannelId, page);
    if (code !== 1) {
      return { failure: whyNot('加载失败', error) };
    }
    const rows = listUnder(data ?? {}, 'list');
    const [channel] = rowsOf([data?.channel ?? null], Channel.fromJson, '频道');
    // Later pages need not name their channel.
    const named = looseInt(looseObject(data?.channel).id);
    const isOurs = named === null ? page > 1 : named === refChannelId;
    if (!isOurs) return { items: [], next: undefined };
    if (page === 1 && channel) this.beginAnew(channel);
    const filled = rowsOf(rows, ChannelModule.fromJson, '栏目').filter(({ videos }) => videos.length > 0);
    // Floors without videos are not the end of the channel.
    const goesOn = data?.has_more === true;
    return { items: filled, next: goesOn ? page + 1 : undefined, goesOn };
  }

  private beginAnew({ tags: names }: Channel): void {
    const tags = eachName([allTags, ...names]);
    const { selectedTag } = this.state;
    this.set({
      tags,
      selectedTag: tags.includes(selectedTag) ? selectedTag : allTags,
      seed: 1 + Math.floor(Math.random() * 99),
    });
  }
}
