/*
 * Answers the first calls of a client with a configuration that has empty advertisement lists, and
 * with a fixed set of boards. Only the address and the published version vary between calls.
 */
import { type Handlers, Whole } from '../call';

/**
 * Rows run by falling `show_index`, from 90 to 50; the ids do not follow that order.
 */
const boards = Object.freeze(
  new Whole({
    code: 1,
    error: '',
    data: {},
    list: [
      { id: 1, name: '推荐', show_index: 90 },
      { id: 2, name: '最新', show_index: 80 },
      { id: 6, name: '小说', show_index: 70 },
      { id: 4, name: '同城', show_index: 60 },
      { id: 5, name: '游戏', show_index: 50 },
    ],
  }),
);

export const startUp: Handlers = {
  '/config': ({ address, world }) => ({
    update_server: address,
    res_server: `${address}/`,
    m3_server: `${address}/`,
    ts_server: `${address}/`,
    new_server: '',
    qun: `${address}/pages/group.html`,
    splash: [],
    ads: [],
    video_header_ads: [],
    short_video_ads: [],
    version: [
      { key: 'version_number', value: world.settings.publishedVersion },
      { key: 'version_log', value: '更顺滑的播放，更快的启动' },
    ],
  }),
  '/ad/list': () => ({ ads: [], video_header_ads: [], short_video_ads: [] }),
  '/category/list': () => ({ list: [] }),
  '/community/category': () => boards,
};
