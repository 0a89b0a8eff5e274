/*
 * Sorts the published long videos into channels and, inside a channel, into modules, without
 * storing which video is where. The numbers of both carry their origin, so a number alone is
 * enough to find the category or rebuild the module. Channels and their tags are fixed at
 * construction; the videos are filtered anew on each call, so new ones turn up while the tags
 * stay.
 */
import { Code } from '../../codes';
import { categories } from '../../content';
import { Refusal } from '../../refusal';
import { countTags } from './tags';
import { isShort, type Video } from './video';
import type { Videos } from './videos';

export interface Channel {
  id: number;
  name: string;
  tags: string[];
  is_system_default: boolean;
}

export interface Module {
  id: number;
  name: string;
  channel: Channel;
  /** The channel that "more" leads to, 0 for none. */
  ref_channel_id: number;
  videos: Video[];
}

/**
 * Category channels are numbered from here: category 3 is channel 4. A category 0 would collide
 * with the home channel.
 */
const HOME = 1;
const TAGS = 12;

const byPlays = (a: Video, b: Video) => b.played - a.played;
const byNews = (a: Video, b: Video) => b.add_time - a.add_time;

const commonTags = (videos: Video[]) =>
  countTags(videos)
    .slice(0, TAGS)
    .map(([tag]) => tag);

/** The long-video home: a first channel that shows a little of everything, and one for each category. */
export class Channels {
  readonly list: Channel[];

  /**
   * Tags are counted from what is published at this moment, so the videos have to be in place
   * first.
   */
  constructor(private readonly videos: Videos) {
    const long = this.long();
    this.list = [
      // Its floors lead on to the other channels, which have tags.
      { id: HOME, name: '推荐', tags: [], is_system_default: true },
      ...categories.map(({ id, name }) => ({
        id: HOME + id,
        name,
        tags: commonTags(long.filter((each) => each.category === id)),
        is_system_default: false,
      })),
    ];
  }

  get(id: number): Channel {
    const channel = this.list.find((each) => each.id === id);
    if (!channel) throw new Refusal(Code.refused, '该频道已下架');
    return channel;
  }

  videosOf(channel: Channel, tag = ''): Video[] {
    return this.long().filter(
      (each) => (channel.id === HOME || each.category === channel.id - HOME) && (tag === '' || each.tags.includes(tag)),
    );
  }

  modules(channel: Channel): Module[] {
    const all = this.videosOf(channel);
    // Places must stay below 100 for the id to be split again: place 2 in channel 4 is 402, and
    // 402 / 100 rounds down to 4.
    const module = (place: number, name: string, videos: Video[], ref_channel_id = 0): Module => ({
      id: channel.id * 100 + place,
      name,
      channel,
      ref_channel_id,
      videos,
    });
    // Sorting works in place, so each order gets its own copy; otherwise the first two modules
    // would share one array.
    const own = [
      module(1, '正在热播', [...all].sort(byPlays)),
      module(2, '最新上线', [...all].sort(byNews)),
      module(
        3,
        '付费精选',
        all.filter((each) => each.price > 0),
      ),
    ];
    // Only home has these. They start at place 10, clear of the three fixed ones.
    const others = this.list
      .filter((each) => channel.id === HOME && each.id !== HOME)
      .map((each, at) => module(10 + at, each.name, this.videosOf(each), each.id));
    // Empty modules are left out, so their ids are refused as well.
    return [...own, ...others].filter((each) => each.videos.length > 0);
  }

  module(id: number): Module {
    const module = this.modules(this.get(Math.floor(id / 100))).find((each) => each.id === id);
    if (!module) throw new Refusal(Code.refused, '该模块已下架');
    return module;
  }

  private long(): Video[] {
    return this.videos.published().filter((each) => !isShort(each));
  }
}
