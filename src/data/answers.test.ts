import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { ServerConfig } from '@/core/globals/server_config';
import { SessionStore } from '@/core/globals/session_store';
import { CommunityAPI, SocialAPI } from '@/core/services/api_community';
import { GameAPI } from '@/core/services/api_game';
import { IncomeAPI, MessageAPI, OrderAPI } from '@/core/services/api_order';
import { OtherAPI } from '@/core/services/api_other';
import { UserAPI } from '@/core/services/api_user';
import { VideoAPI } from '@/core/services/api_video';
import type { ApiAnswer } from '@/domain/api_answer';
import { Ad, ShortVideoAd, SplashAd, VideoHeaderAd } from '@/domain/models/ad';
import { Recommend } from '@/domain/models/agent';
import { AppConfig } from '@/domain/models/app_config';
import { Channel, ChannelModule } from '@/domain/models/channel';
import { Comment, CommunityCategory, Thread } from '@/domain/models/community';
import { GamePlatform } from '@/domain/models/game';
import { LocalData } from '@/domain/models/local_data';
import { Message } from '@/domain/models/message';
import { IncomeOrder, OrderBank, OrderPayment, PricePlan } from '@/domain/models/order';
import { Tag } from '@/domain/models/tag';
import { AuditRecord, User, UserPermission } from '@/domain/models/user';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { type JsonObject, parseList } from '@/domain/parse';
import { installHost } from '@/platform/host';
import { createHost, type RunningHost } from '@/platform/host/create_host';
import { type RunningService, startService } from '../../service/server';

/** The client's records and the local service describe the same wire: every row must parse, none is skipped. */
let service: RunningService;
let phone: RunningHost;
let short: VideoModel;
const data = mkdtempSync(join(tmpdir(), 'answers-'));

beforeAll(async () => {
  service = await startService();
  phone = createHost({ data });
  installHost(phone.modules);
  ServerConfig.baseUrl = service.address;
  SessionStore.localData = LocalData.of({ user_guid: 'a'.repeat(32) });
  await UserAPI.getInfo({ newlogin: true });
  short = parseList((await VideoAPI.getList(-1)).data?.list, VideoModel.fromJson)[0]!;
});
afterAll(async () => {
  await phone.close();
  await service.close();
  rmSync(data, { recursive: true });
});

type Parse = (json: unknown) => object;

it.each<[string, () => Promise<ApiAnswer>, Record<string, Parse>]>([
  [
    'configuration',
    OtherAPI.getConfig,
    {
      splash: SplashAd.fromJson,
      ads: Ad.fromJson,
      video_header_ads: VideoHeaderAd.fromJson,
      short_video_ads: ShortVideoAd.fromJson,
    },
  ],
  ['advertisements', OtherAPI.getAdList, { ads: Ad.fromJson, short_video_ads: ShortVideoAd.fromJson }],
  ['tags', OtherAPI.getHotTags, { tags: Tag.fromJson }],
  ['channels', OtherAPI.getChannelList, { list: Channel.fromJson }],
  ['channel page', () => OtherAPI.getChannelModules(1, 1), { channel: Channel.fromJson, list: ChannelModule.fromJson }],
  ['account', UserAPI.getInfo, { user: User.fromJson }],
  ['person', () => UserAPI.getExtInfo(short.ext_info.user_id), { user: User.fromJson }],
  ['audit', UserAPI.getAuditList, { records: AuditRecord.fromJson }],
  ['short videos', () => VideoAPI.getRecommend(-1), { list: VideoModel.fromJson }],
  ['ranking', () => VideoAPI.getTop24H(-1), { list: VideoModel.fromJson }],
  ['video', () => VideoAPI.getInfo(short.hash), { video: VideoModel.fromJson }],
  ['viewer state', () => VideoAPI.getExtInfo(short.hash), { ext_info: VideoModelExtInfo.fromJson }],
  ['works', () => VideoAPI.getUserList(short.ext_info.user_id, false, 0), { list: VideoModel.fromJson }],
  ['posts', () => CommunityAPI.getList(1, 0), { list: Thread.fromApiPost, top_list: Thread.fromApiPost }],
  ['ranked posts', () => CommunityAPI.getRank('like'), { list: Thread.fromApiPost }],
  ['comments', () => SocialAPI.getCommentList(short.hash, 0), { comments: Comment.fromJson }],
  ['people to follow', SocialAPI.getFollowTopUsers, { user: User.fromJson }],
  ['price plans', OrderAPI.getPricePlanList, { list: PricePlan.fromJson }],
  ['payment channels', OrderAPI.getPaymentList, { payment: OrderPayment.fromJson }],
  ['ledger', () => IncomeAPI.getOrderList(0), { income_order_list: IncomeOrder.fromJson }],
  ['messages', () => MessageAPI.getList(0, []), { list: Message.fromJson }],
  ['game platforms', GameAPI.getPlatformList, { list: GamePlatform.fromJson }],
])('the %s of the service parse', async (_, call, records) => {
  const answer = await call();
  expect(answer).toMatchObject({ code: 1, error: '' });
  for (const [key, parse] of Object.entries(records)) {
    const value = (answer.data as JsonObject)[key];
    expect(value, key).toBeTypeOf('object');
    for (const row of [value].flat()) parse(row);
  }
});

it('answers of another shape parse too', async () => {
  expect(UserPermission.fromJson((await UserAPI.getPermission()).data).can_post).toBeGreaterThanOrEqual(0);
  expect(Recommend.fromJson((await IncomeAPI.getMy()).data).recommend_level).toBeGreaterThanOrEqual(0);
  expect(AppConfig.fromJson((await OtherAPI.getConfig()).data).res_server).toMatch(/^http.*\/$/);
  const boards = (await CommunityAPI.getCategorys()).list as unknown[];
  expect(boards.map((board) => CommunityCategory.fromJson(board).name)).not.toContain('');
  const banks = Object.values((await OrderAPI.getBankList()).data?.bank_list as JsonObject);
  expect(banks.map((bank) => OrderBank.fromJson(bank).Name)).not.toContain('');
});

it('a picture of the phone reaches the service', async () => {
  await phone.modules.files.write('/temporary/a.png', new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]));
  expect(await CommunityAPI.uploadImage('/temporary/a.png')).toMatchObject({
    code: 1,
    data: { path: expect.any(String) },
  });
  expect(await CommunityAPI.uploadImage('/temporary/b.png')).toMatchObject({ code: -66 });
});
