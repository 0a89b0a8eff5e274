/*
 * Finds videos, buys them and publishes new ones. The lists paged by cursor take 0 for the first
 * page and then leave `last_id` out; the charts and category lists take no cursor at all.
 * Publishing takes two steps: `upload` sends the file, then `add` names it by its `md5` together
 * with title, price and the rest.
 */
import type { BuyVideo } from '@/domain/models/buy_video';
import type { Order } from '@/domain/models/order';
import type { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import type { MissionName } from '@/platform/contract/missions';
import { ChunkedUploadService } from '../uploads/chunked_upload_service';
import { later, type Page, positive, read, write } from './api_request';

/** `long` chooses between long and short videos; the category of all short ones is -1. */
export const VideoAPI = {
  getList: (category: number) => read<Page<VideoModel>>('/video/list', { category }),
  // The same path as `getList`; only `recommend` tells them apart.
  getRecommend: (category: number) => read<Page<VideoModel>>('/video/list', { category, recommend: true }),
  getTop24H: (category: number) => read<{ list: VideoModel[] }>('/video/top_24h', { category }),
  getTop30Days: (category: number) => read<{ list: VideoModel[] }>('/video/top', { category }),
  getTopLike30Days: (category: number) => read<{ list: VideoModel[] }>('/video/top_like', { category }),
  getFollow: (long: boolean, lastId: number) =>
    read<Page<VideoModel>>('/video/follow', { long, last_id: later(lastId) }),
  getInfo: (hash: string) => read<{ video: VideoModel }>('/video/info', { hash }),
  getExtInfo: (hash: string) => read<{ ext_info: VideoModelExtInfo }>('/video/ext_info', { hash }),
  buy: (hash: string, mission?: MissionName) => write('/video/buy', { hash }, { mission }),
  // The items stand in `records` here and in the paid lists, not in `list`, so these answers do
  // not fit `Page`.
  buyList: (long: boolean, lastId: number) =>
    read<{ records: BuyVideo[]; last_id: number }>('/video/buy_list', { last_id: later(lastId), long }),
  getMyList: (long: boolean, lastId: number) => read<Page<VideoModel>>('/video/my', { last_id: later(lastId), long }),
  myPaidList: (lastId: number) =>
    read<{ records: VideoModel[]; last_id: number }>('/video/my_paid_list', { last_id: later(lastId) }),
  // Both numbers are left out below 1, so a `videoId` of 0 sends a request that names no video.
  myPaidOrderList: (videoId: number, lastId: number) =>
    read<{ records: Order[]; last_id: number }>('/video/my_paid_order_list', {
      last_id: positive(lastId),
      video_id: positive(videoId),
    }),
  getUserList: (user_id: number, long: boolean, lastId: number) =>
    read<Page<VideoModel>>('/video/user', { user_id, long, last_id: later(lastId) }),
  // The first page sends neither cursor nor `limit`, so its length is up to the service. A cursor
  // of 57 sends `last_id` 57 and `limit` 10.
  search: (keyword: string, sort: string, long: boolean, lastId: number) =>
    read<Page<VideoModel>>('/video/search', {
      keyword,
      sort,
      long,
      last_id: later(lastId),
      limit: lastId === 0 ? undefined : 10,
    }),
  /** Publishes an uploaded video; `price` in fen, `preview_time` in seconds. */
  add: (
    title: string,
    category: number,
    md5: string,
    tags: string[],
    price: number,
    preview_time: number,
    mission?: MissionName,
  ) => write('/video/add', { title, category, md5, tags, price, preview_time }, { mission }),
  /** Sends the file of a video that `add` then publishes. */
  upload: ChunkedUploadService.upload,
};
