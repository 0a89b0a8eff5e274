import type { Call, Handlers } from '../call';
import { categories } from '../content';
import { pageAt, pageNumber } from '../world/paging';
import type { Module } from '../world/works/channels';
import { countTags } from '../world/works/tags';
import type { World } from '../world/world';
import { videoRecord } from './records';

const PAGE = 20;
const MODULES = 5;
const IN_MODULE = 6;

const moduleHead = ({ id, name, ref_channel_id, videos }: Module) => ({
  id,
  name,
  total: videos.length,
  ref_channel_id,
  display_rule: 0,
});

function modules({ account, params, world }: Call) {
  const channel = world.channels.get(params.int('channel_id'));
  const { rows, has_more } = pageNumber(world.channels.modules(channel), params.int('page', 1), MODULES);
  const list = rows.map((module) => ({
    ...moduleHead(module),
    videos: module.videos.slice(0, IN_MODULE).map((each) => videoRecord(world, each, account)),
  }));
  return { channel, list, has_more };
}

/** A module page by page, or the next batch of a channel's videos under one tag. */
function moduleVideos({ account, params, world }: Call) {
  if (params.has('module_id')) {
    const module = world.channels.module(params.int('module_id'));
    const { rows, has_more } = pageNumber(module.videos, params.int('page', 1), PAGE);
    return { module: moduleHead(module), list: rows.map((each) => videoRecord(world, each, account)), has_more };
  }
  const channel = world.channels.get(params.int('channel_id'));
  const tag = params.text('tag');
  const key = `channel ${channel.id} ${tag}`;
  const page = pageAt(world.channels.videosOf(channel, tag), account.feedPositions.get(key) ?? 0, PAGE);
  // A short batch ends the list; the next visit starts over.
  account.feedPositions.set(key, page.rows.length < PAGE ? 0 : page.last_id);
  return { list: page.rows.map((each) => videoRecord(world, each, account)) };
}

/** A topic is a channel, by its id. */
function topicVideos({ account, params, world }: Call) {
  const found = world.channels.videosOf(world.channels.get(params.int('topic')), params.text('tag'));
  const page = pageAt(found, params.int('last_id'), PAGE);
  return { list: page.rows.map((each) => videoRecord(world, each, account)), last_id: page.last_id };
}

const tagRecords = (world: World) =>
  countTags(world.videos.published()).map(([tag, count], at) => ({ id: at + 1, tag, count }));

export const channel: Handlers = {
  '/channel/list': ({ world }) => ({ list: world.channels.list }),
  '/channel/modules': modules,
  '/channel/module/video': moduleVideos,
  '/topic/video': topicVideos,
  '/category/list': () => ({ list: categories }),
  '/tag/hot': ({ world }) => ({ tags: tagRecords(world).slice(0, 20) }),
  '/tag/list': ({ world }) => ({ tags: tagRecords(world) }),
};
