/*
 * Holds the requests for configuration, ads, channels, tags, gift keys, bug reports and support
 * tickets. They go through `api_request`, except the ticket video, which is handed to `NetHelper`
 * as raw bytes with its length and name in headers. Bug reports and new tickets wait for
 * `clientInfo` first and take its fields along. Pictures and videos for a ticket are uploaded by
 * calls of their own, which answer with a path.
 */
import type { ApiAnswer } from '@/domain/api_answer';
import type { Ad, ShortVideoAd, VideoHeaderAd } from '@/domain/models/ad';
import type { AppConfig } from '@/domain/models/app_config';
import type { Channel, ChannelModule } from '@/domain/models/channel';
import type { Tag } from '@/domain/models/tag';
import type { VideoModel } from '@/domain/models/video';
import type { JsonObject } from '@/domain/parse';
import type { MissionName } from '@/platform/contract/missions';
import { host } from '@/platform/host';
import { ServerConfig } from '../../globals/server_config';
import { SessionStore } from '../../globals/session_store';
import { NetHelper } from '../../network/net_helper';
import { filled, later, type Page, postPicture, read, usText, write } from './api_request';

type Ads = { ads: Ad[]; video_header_ads: VideoHeaderAd[]; short_video_ads: ShortVideoAd[] };
/**
 * These lists are paged by number and `has_more`, not by a cursor.
 */
type Modules = { channel: Channel; list: ChannelModule[]; has_more: boolean };
type ModuleVideos = { module: ChannelModule; list: VideoModel[]; has_more: boolean };

/** What a report tells about the device; it is sent in any case. */
async function clientInfo(): Promise<{ app_device: string; app_version: string }> {
  try {
    // The `await` must stay inside the `try`: a rejected query then ends in the `catch`, and the
    // report still goes out.
    const { brand, model, version } = await host.system.information();
    // Empty parts are dropped before joining, so no underscore is left over: brand "a" and model
    // "b1" give "android_a_b1", an empty brand gives "android_b1". An empty version falls back to
    // the app's own.
    return {
      app_device: ['android', brand, model].filter((part) => part !== '').join('_'),
      app_version: version || ServerConfig.appVersion,
    };
  } catch {
    // Both fields are filled here too, so callers can spread the result without checking it.
    return { app_device: ServerConfig.deviceLabel, app_version: ServerConfig.appVersion };
  }
}

export const OtherAPI = {
  // Mode is looked up at each call, so a changed one counts from the next request on.
  getConfig: () =>
    read<AppConfig>('/config', {
      AppVersion: ServerConfig.appVersion,
      Mode: SessionStore.localData.mode,
      Device: ServerConfig.deviceLabel,
      t: usText(),
    }),
  getAdList: () => read<Ads>('/ad/list'),
  getCategoryList: () => read<{ list: unknown[] }>('/category/list', { t: usText() }),
  getHotTags: () => read<{ tags: Tag[] }>('/tag/hot', { t: usText() }),
  getTagList: () => read<{ tags: Tag[] }>('/tag/list', { t: usText() }),
  getChannelList: () => read<{ list: Channel[] }>('/channel/list'),
  getChannelModules: (channel_id: number, page: number) => read<Modules>('/channel/modules', { channel_id, page }),
  getChannelModuleVideos: (module_id: number, page: number) =>
    read<ModuleVideos>('/channel/module/video', { module_id, page }),
  // The same path as `getChannelModuleVideos`, but asked by channel and tag and without a page. An
  // empty tag is left out.
  getChannelTagVideos: (channel_id: number, tag: string) =>
    read<{ list: VideoModel[] }>('/channel/module/video', { channel_id, tag: filled(tag) }),
  getTopicVideo: (topic: number, lastId: number, tag: string) =>
    read<Page<VideoModel>>('/topic/video', { topic, tag: filled(tag), last_id: later(lastId) }),
  giftUse: (key: string, mission?: MissionName) => write<{ days: number }>('/gift/use', { key }, { mission }),
  // The device is asked before anything is posted, so the write starts only once `clientInfo` has
  // settled.
  bugReport: async (message: string, bug_type: number) =>
    write('/bug_report', { message, bug_type, ...(await clientInfo()) }),

  ticketUnreadCount: () => read<{ unread_count: number }>('/im/ticket_unread_count'),
  ticketCategoryList: () => read<{ list: { id: number; name: string }[] }>('/im/ticket_category_list'),
  // Without an argument this is the first page, and no `last_id` is sent.
  ticketList: (lastId = 0) => read<Page<unknown>>('/im/ticket_list', { last_id: later(lastId) }),
  ticketChatMessages: (ticket_id: number, lastId = 0) =>
    read<{ ticket: object; messages: unknown[] }>('/im/ticket_chat_messages', { ticket_id, last_id: later(lastId) }),
  ticketChatSend: (content: string, message_type: number, ticket_id: number, mission?: MissionName) =>
    write<{ message: object }>('/im/ticket_chat_send', { ticket_id, message_type, content }, { mission }),
  // `related` stands before `mission`, so a caller with a mission but nothing related passes
  // undefined or an empty object; both leave `related_info` out.
  ticketSubmit: async (
    attachments: JsonObject[],
    category: number,
    description: string,
    related: JsonObject = {},
    mission?: MissionName,
  ) => {
    // No attachments and an empty `related` mean missing parameters, not an empty list or object.
    const ticket = {
      category,
      description,
      attachment: filled(attachments),
      related_info: Object.keys(related).length > 0 ? related : undefined,
      ...(await clientInfo()),
    };
    return write<{ ticket: object }>('/im/ticket_submit', ticket, { mission });
  },
  ticketUploadImage: (path: string) => postPicture('/im/ticket_upload', path),
  /** Takes bytes or a file of the phone; `duration` in seconds. */
  ticketUploadVideo: (
    video: Uint8Array | { file: string },
    duration: number,
    fileName: string,
    contentType: string,
  ): Promise<ApiAnswer<{ path: string }>> =>
    NetHelper.httpPostRawBytes(
      video,
      contentType || (fileName.toLowerCase().endsWith('.mov') ? 'video/quicktime' : 'video/mp4'),
      { 'x-video-duration': String(duration), 'x-file-name': encodeURIComponent(fileName) },
    ),
};
