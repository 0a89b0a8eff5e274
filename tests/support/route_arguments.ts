/*
 * Signs a device of its own in at the service, asks it for real records, and builds from them a
 * map from route to opening arguments. The requests run one after another, and some answers go
 * through the client's own `fromJson`, so that pages get models and not raw data. Pages that only
 * need a word or a number get a fixed one.
 */
import type { PlainRoute, Routes } from '@/core/router/routes';
import { ChannelModule } from '@/domain/models/channel';
import { AIRole } from '@/domain/models/companion';
import { Order, OrderExtInfo } from '@/domain/models/order';
import { VideoModel } from '@/domain/models/video';
import { device } from '../../service/testing/caller';
import { LOGINS } from '../../service/world/seeds/seed_logins';
import type { ServiceDoor } from './service_door';

/** The channel that shows an account to send the money to. */
const bankTransfer = 4;

/** What a page is opened with where it needs something to show. */
export async function argumentsFor({
  address,
}: ServiceDoor): Promise<Record<string, unknown> & Record<Exclude<keyof Routes, PlainRoute>, unknown>> {
  const phone = device(address);
  const ask = async (path: string, params: object = {}) => (await phone.call(path, params)).data;
  const author = (await ask('/user/login', { phone: LOGINS.author, password: LOGINS.password })).user;
  // Each of these takes the first of a list, so the world must hold at least one: an empty list
  // gives undefined, and reading its `hash` or `id` below throws.
  const [long] = (await ask('/video/search', { keyword: '', sort: 'play', long: true })).list;
  const [short] = (await ask('/video/search', { keyword: '', sort: 'play' })).list;
  const [post] = (await ask('/community/list', { category: 2 })).list;
  const [novel] = (await ask('/community/list', { category: 3 })).list;
  const dramas = (await ask('/ai_drama/new', { page: 1 })).list;
  // A drama without episodes would leave the player nothing to show, so the first with at least
  // one is taken for all pages that need a `dramaId`.
  const drama = dramas.find(({ episode_count }: { episode_count: number }) => episode_count > 0);
  const [module] = (await ask('/channel/modules', { channel_id: 1, page: 1 })).list;
  const { list: games, promotions } = await ask('/game/list_v2');
  const { enter_url } = await ask('/game/enter_url', { game_code: 'snake' });
  // The answer holds the order and its `ext_info` side by side; `/pay_card` below gets them parsed
  // apart and joined into one object.
  const transfer = await ask('/order/create', { plan_id: 0, payment: bankTransfer, money: 10_000 });
  const role = AIRole.fromJson((await ask('/ai/role_plaza_list')).list[0]);
  const user = { user: author };
  // The return type demands a key for each route outside `PlainRoute`, so a new one does not
  // compile until it stands here; undefined counts as an entry.
  return {
    '/web': { url: `${address}/help`, title: '网页' },
    '/longvideo_player': { video_hash: long.hash },
    '/shortvideo_player': { video_hash: short.hash },
    '/tag': { tag: '旅行' },
    '/topic': { topic: { id: 1, name: '旅行' } },
    '/channel/module_video': { module: ChannelModule.fromJson(module) },
    '/my/video_paid_order': { video: VideoModel.fromJson(long) },
    '/game/play': { game: { ...games[0].games[0], url: enter_url } },
    '/game/activities': { promotions },
    '/my/moneyconvert_convert': { rollin: true, platform_code: 'YF', platform_name: '云帆小游戏' },
    '/pay_card': { order: { ...Order.fromJson(transfer.order), ext_info: OrderExtInfo.fromJson(transfer.ext_info) } },
    '/novel/detail': { hash: novel.hash },
    '/user': { user_id: author.id },
    '/user/follow': user,
    '/user/fans': user,
    '/thread': { post_id: post.id },
    '/verifycode': { phone: '13900000001' },
    '/my/bindphone_verifycode': { phone: '13900000001' },
    '/pay_success': { title: '支付成功' },
    '/ai/role_detail': role,
    '/ai/session_list': role,
    '/ai/chat': { role },
    '/ai_drama/list': { type: 'new' },
    '/ai_drama/detail': { dramaId: drama.id },
    '/ai_drama/player': { dramaId: drama.id },
    '/ai_drama/tag': { tagName: '治愈' },
    // Without a film on this phone they lead back by themselves.
    '/download_player': undefined,
    '/upload/upload': undefined,
  };
}
