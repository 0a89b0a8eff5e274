/*
 * Asks the operations of the client's API objects against a service started for this test and
 * reads the answers with the client's own types. Before the tests, the author signs in and a short
 * video, a film and a post are picked from real answers. Each table pairs an operation with its
 * call and the shape that its answer must have. Later calls use what earlier ones have kept in
 * `found` or changed on the service, so tables and entries must stay in their order. The last test
 * draws on the answers read by all the tables.
 */
import { readFileSync } from 'node:fs';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { SessionStore } from '@/core/globals/session_store';
import { AIAPI } from '@/core/services/api/api_ai';
import { CommunityAPI } from '@/core/services/api/api_community';
import { GameAPI } from '@/core/services/api/api_game';
import { IncomeAPI } from '@/core/services/api/api_income';
import { MessageAPI } from '@/core/services/api/api_message';
import { OrderAPI } from '@/core/services/api/api_order';
import { OtherAPI } from '@/core/services/api/api_other';
import { SocialAPI } from '@/core/services/api/api_social';
import { type Account, UserAPI } from '@/core/services/api/api_user';
import { VideoAPI } from '@/core/services/api/api_video';
import type { ApiAnswer } from '@/domain/api_answer';
import { Ad, ShortVideoAd, SplashAd, VideoHeaderAd } from '@/domain/models/ad';
import { Recommend, RecommendDetail } from '@/domain/models/agent';
import { VersionEntry } from '@/domain/models/app_config';
import { Channel, ChannelModule } from '@/domain/models/channel';
import { Comment, CommunityActivity, CommunityCategory, Thread } from '@/domain/models/community';
import { AIAccessInfo, AIMessage, AIMonthCardPlan, AIOption, AIRole, roleTalksOf } from '@/domain/models/companion';
import { GamePlatform } from '@/domain/models/game';
import { LocalData } from '@/domain/models/local_data';
import { Message } from '@/domain/models/message';
import { CashOrder, IncomeOrder, Order, OrderBank, OrderExtInfo, OrderPayment, PricePlan } from '@/domain/models/order';
import { Tag } from '@/domain/models/tag';
import { AuditRecord, User, UserPermission } from '@/domain/models/user';
import { VideoModel, VideoModelExtInfo } from '@/domain/models/video';
import { int, isObject, object, parseList, record, text, truth } from '@/domain/parse';
import { host } from '@/platform/host';
import { device } from '../../service/testing/caller';
import { LOGINS } from '../../service/world/seeds/seed_logins';
import { type InProcess, startInProcess } from '../../tests/support/in_process';
import { each, neverSent, type Reader, readAnswer, type Shape } from './testing/read_answer';
import {
  gameCategory,
  gamePromotion,
  named,
  recovery,
  rollMessage,
  ticket,
  ticketMessage,
} from './testing/strict_records';

/**
 * The client's records and the local service describe the same wire. Every operation of the catalogue is asked
 * here, in an order in which each finds what the ones before have left; the compiler sees to it that none is missing.
 */
type Asked = readonly [ask: () => Promise<ApiAnswer>, data?: Shape | Reader, beside?: Shape];
/**
 * Takes its keys from the API object, so a misspelt or surplus entry is refused as well. The first
 * shape describes `data`, the second the fields that stand next to `data` in the answer.
 */
type Operations<Catalogue> = { readonly [Name in keyof Catalogue]: Asked };

/**
 * The variables from here on are filled in `beforeAll`, but the tables are built earlier, while
 * the module loads. Entries may therefore use them only inside functions.
 */
let client: InProcess;
/** Somebody whom the author meets. */
let reader: ReturnType<typeof device>;
/**
 * Set anew at each sign-in, because `signIn` is also the login entry of the user table.
 */
let author: User;
let short: VideoModel;
let film: VideoModel;
let post: Thread;
/**
 * Given to the service as its fixed code, so entries can hand it back without having to read a
 * message.
 */
const code = '2468';
const picture = '/temporary/a.png';
const clip = '/temporary/clip.mp4';
/**
 * Values kept from answers, by name, for later entries. As `never` fits every parameter type, they
 * can be passed on as text or number without a cast, but the compiler checks none of these uses.
 */
const found: Record<string, never> = {};

beforeAll(async () => {
  client = await startInProcess({ settings: { fixedCode: code } });
  // Nothing leaves for the NX wallet at night, so it is noon in Beijing here.
  await client.door.post('clock', { now: new Date().setUTCHours(4, 0) });
  // The upload entries pass only a path, so both files have to be in place before the tables run.
  await host.files.write(picture, new Uint8Array([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]));
  await host.files.write(clip, readFileSync('service/media/clips/ski.mp4'));
  // The author must be known before the reader can follow by id and before the film search can
  // leave out the author's own videos.
  await signIn();
  reader = device(client.service);
  // Gives the author a follower, so that `getFans` has somebody to list.
  await reader.call('/follow/add', { user_id: author.id });

  // Rows that `read` can't parse are left out, so the picks below are records that the client's
  // types accept.
  const rows = async <T>(ask: Promise<ApiAnswer<{ list: unknown }>>, read: (json: unknown) => T) =>
    parseList((await ask).data?.list, read);
  // The cast only tells the compiler that a first row exists. With an empty list `short` would be
  // undefined, and the entries that use it would fail instead of this line.
  [short] = (await rows(VideoAPI.getList(-1), VideoModel.fromJson)) as [VideoModel];
  // A price above 0 gives `buy` something to pay for. Another uploader means that the author
  // neither buys their own film nor follows themselves in the social table.
  film = (await rows(VideoAPI.search('', 'play', true, 0), VideoModel.fromJson)).find(
    ({ price, ext_info }) => price > 0 && ext_info.user_id !== author.id,
  )!;
  [post] = (await rows(CommunityAPI.getHotList(), Thread.fromApiPost)) as [Thread];
});
afterAll(() => client.close());

/** As the one who has published, sold and invited. */
async function signIn(): Promise<ApiAnswer<Account>> {
  const answer = await UserAPI.login(LOGINS.author, LOGINS.password, '');
  // The guid goes into the session store because later operations are sent in the name of the
  // account found there.
  author = User.fromJson(answer.data?.user);
  SessionStore.localData = LocalData.of({ user_guid: author.guid });
  return answer;
}

/**
 * Swaps the account in the session store while one call runs, and puts the former one back even
 * when the call fails. The store is shared by all operations, so no other call may run meanwhile.
 */
async function asNewcomer<T>(ask: () => Promise<T>): Promise<T> {
  const { localData } = SessionStore;
  SessionStore.localData = LocalData.of({ user_guid: 'n'.repeat(32) });
  try {
    // The await matters: if the promise were returned as it is, `finally` would restore the author
    // before the call had ended.
    return await ask();
  } finally {
    SessionStore.localData = localData;
  }
}

/** Keeps what a later operation needs of an answer. */
async function keep(ask: Promise<ApiAnswer>, name: string, path: string): Promise<ApiAnswer> {
  const answer = await ask;
  let value: unknown = answer.data;
  // The path starts inside `data`. For 'order.order_number' the first step gives `data.order` and
  // the second its number; a step that finds no object gives undefined instead of throwing.
  for (const key of path.split('.')) value = isObject(value) ? value[key] : undefined;
  // Undefined is stored as well, so a wrong path shows only in the entry that uses the name next.
  found[name] = value as never;
  // The answer goes back unchanged, so an entry wrapped in `keep` is checked like the others.
  return answer;
}

/**
 * Posts of the service have to be read with `fromApiPost`, so this pair takes the place of the
 * class wherever a shape holds posts.
 */
const posts = { fromJson: Thread.fromApiPost, empty: Thread.empty };
/**
 * A type in a shape serves for one record and for a list of them: `list: VideoModel` here and
 * `video: VideoModel` further down are written alike.
 */
const feed = { list: VideoModel, last_id: int };
const threads = { list: posts, last_id: int };

/**
 * `bindingPhone` goes out as a newcomer, with the number for which the entry before has asked a
 * code, so the author's own number stays as it is. `withdrawal` stands before `getWithdrawalList`,
 * which then has an order to show.
 */
const user: Operations<typeof UserAPI> = {
  getVerifyCode: [() => UserAPI.getVerifyCode('13900000009')],
  bindingPhone: [() => asNewcomer(() => UserAPI.bindingPhone('13900000009', code))],
  resetPassword: [
    async () => {
      // The code is requested for the author's number before the reset uses it. Both passwords are
      // the one that `signIn` sends, so the login entry that comes next still works.
      await UserAPI.getVerifyCode(LOGINS.author);
      return UserAPI.resetPassword(LOGINS.password, LOGINS.password, LOGINS.author, code);
    },
  ],
  login: [signIn, { user: User, token: text }],
  getInfo: [UserAPI.getInfo, { user: User, token: text }],
  getPermission: [UserAPI.getPermission, UserPermission],
  getExtInfo: [() => UserAPI.getExtInfo(short.ext_info.user_id), { user: User }],
  getFollow: [
    async () => {
      // Somebody has to be followed before the list is asked, or it could hold no row to check.
      await SocialAPI.addFollow(short.ext_info.user_id);
      return UserAPI.getFollow('follow', 0);
    },
    { follow: User, last_id: int },
  ],
  getFans: [() => UserAPI.getFans(0), { fans: User, last_id: int }],
  getAuditList: [
    async () => {
      // An order is created first, so that the audit list has a record to read.
      await OrderAPI.create(0, 6, 10_000);
      return UserAPI.getAuditList();
    },
    { records: AuditRecord },
  ],
  setPayment: [() => UserAPI.setPayment('6200000000001234567|云帆银行|YFB|演示')],
  withdrawal: [() => UserAPI.withdrawal(20_000, 'nxpay')],
  getWithdrawalList: [() => UserAPI.getWithdrawalList(0, 'nxpay'), { orders: CashOrder, last_id: int }],
  identityCard: [UserAPI.identityCard, { qr_login_signature: text }],
  updateAvatar: [() => UserAPI.updateAvatar(picture), { user: User }],
  modify: [() => UserAPI.modify('云上的新名字'), { user: User }],
};

/**
 * A row of `buyList` wraps the video in the details of its purchase, so it is described field by
 * field. `myPaidList` answers with bare videos and needs no such record.
 */
const bought = record({
  id: int,
  pay_price: int,
  pay_time: int,
  video: object(VideoModel),
  user_id: int,
  video_id: int,
});
/**
 * `buy` comes before `buyList`, which reads the purchase back. `upload` comes before `add`, which
 * passes on the md5 kept from the upload.
 */
const video: Operations<typeof VideoAPI> = {
  getList: [() => VideoAPI.getList(-1), feed],
  getRecommend: [() => VideoAPI.getRecommend(-1), feed],
  getTop24H: [() => VideoAPI.getTop24H(-1), { list: VideoModel }],
  getTop30Days: [() => VideoAPI.getTop30Days(-1), { list: VideoModel }],
  getTopLike30Days: [() => VideoAPI.getTopLike30Days(-1), { list: VideoModel }],
  getFollow: [
    async () => {
      // Follows the same user as the user table does, so that this feed doesn't depend on that
      // table.
      await SocialAPI.addFollow(short.ext_info.user_id);
      return VideoAPI.getFollow(false, 0);
    },
    feed,
  ],
  getInfo: [() => VideoAPI.getInfo(short.hash), { video: VideoModel }],
  getExtInfo: [() => VideoAPI.getExtInfo(short.hash), { ext_info: VideoModelExtInfo }],
  buy: [() => VideoAPI.buy(film.hash)],
  buyList: [() => VideoAPI.buyList(true, 0), { records: bought, last_id: int }],
  upload: [
    () =>
      keep(
        VideoAPI.upload(clip, () => {}),
        'md5',
        'md5',
      ),
    { md5: text },
  ],
  add: [() => VideoAPI.add('第一支短片', -1, found.md5!, ['日常'], 0, 30)],
  getMyList: [() => VideoAPI.getMyList(false, 0), feed],
  myPaidList: [() => VideoAPI.myPaidList(0), { records: VideoModel, last_id: int }],
  myPaidOrderList: [() => VideoAPI.myPaidOrderList(0, 0), { records: Order, last_id: int }],
  getUserList: [() => VideoAPI.getUserList(short.ext_info.user_id, false, 0), feed],
  search: [() => VideoAPI.search('', 'hot', true, 0), feed],
};

/**
 * The list of `getCategorys` stands next to `data`, hence the empty first shape. `uploadImage`
 * keeps the path that `add` uses as its media, and `getMyList` follows `add` so that there is a
 * post of the author's to read.
 */
const community: Operations<typeof CommunityAPI> = {
  getCategorys: [CommunityAPI.getCategorys, {}, { list: CommunityCategory }],
  getTags: [CommunityAPI.getTags, { list: record({ id: int, tag_name: text }) }],
  getList: [() => CommunityAPI.getList(1, 0), { ...threads, top_list: posts }],
  getHotList: [CommunityAPI.getHotList, { list: posts }],
  getFollowList: [
    async () => {
      // The list shows posts of followed users, so the writer of a known post is followed first.
      await SocialAPI.addFollow(post.user_id);
      return CommunityAPI.getFollowList(0);
    },
    threads,
  ],
  getUserList: [() => CommunityAPI.getUserList(post.user_id, 0), threads],
  uploadImage: [() => keep(CommunityAPI.uploadImage(picture), 'picture', 'path'), { path: text, md5: text }],
  add: [() => CommunityAPI.add(Thread.of({ category: 4, content: '傍晚的风', media: [found.picture] }))],
  getMyList: [() => CommunityAPI.getMyList(0), threads],
  getActivity: [() => CommunityAPI.getActivity(0), { list: CommunityActivity, last_id: int }],
  discover: [() => CommunityAPI.discover([post.id]), { list: posts }],
  getRank: [() => CommunityAPI.getRank('like'), { list: posts }],
  search: [() => CommunityAPI.search('', 0, 'new'), threads],
  getInfo: [() => CommunityAPI.getInfo(post.hash), { post: posts }],
  getInfoById: [() => CommunityAPI.getInfoById(post.id), { post: posts }],
  buy: [
    async () => {
      // Looks up a post of another category at the time of the call, because purchases go by hash.
      // If no row could be read, taking the hash would throw.
      const novels = parseList((await CommunityAPI.getList(3, 0, 2)).data?.list, Thread.fromApiPost);
      return CommunityAPI.buy(novels[0]!.hash);
    },
  ],
  like: [() => CommunityAPI.like(post.hash)],
  unlike: [() => CommunityAPI.unlike(post.hash)],
  addComment: [() => CommunityAPI.addComment(post.hash, '同感')],
  reward: [() => CommunityAPI.reward(post.id, 100)],
  getCommentList: [() => CommunityAPI.getCommentList(post.hash, 0), { comments: Comment, last_id: int }],
};

/**
 * Things are added, then listed, then removed. If `removeFavorite` or `removeHistory` moved up,
 * the list after it could come back empty and its rows would go unchecked.
 */
const social: Operations<typeof SocialAPI> = {
  getFollowTopUsers: [SocialAPI.getFollowTopUsers, { user: User }],
  addFollow: [() => SocialAPI.addFollow(film.ext_info.user_id)],
  removeFollow: [() => SocialAPI.removeFollow(film.ext_info.user_id)],
  addLike: [() => SocialAPI.addLike(short.hash)],
  removeLike: [() => SocialAPI.removeLike(short.hash)],
  addFavorite: [() => SocialAPI.addFavorite(short.hash)],
  getFavoriteList: [() => SocialAPI.getFavoriteList(0), { favorites: VideoModel, last_id: int }],
  removeFavorite: [() => SocialAPI.removeFavorite(short.hash)],
  addHistory: [() => SocialAPI.addHistory(short.hash, 0.5)],
  getHistoryList: [() => SocialAPI.getHistoryList(0), { histories: VideoModel, last_id: int }],
  removeHistory: [() => SocialAPI.removeHistory(true, [])],
  addComment: [() => SocialAPI.addComment(short.hash, '真好看')],
  getCommentList: [() => SocialAPI.getCommentList(short.hash, 0), { comments: Comment, last_id: int }],
};

/**
 * `create` keeps the order number on which `getStatus` depends. The banks come as an object with
 * the banks as its values, not as an array, so a reader function takes the values out before each
 * is read as an `OrderBank`.
 */
const order: Operations<typeof OrderAPI> = {
  getPricePlanList: [OrderAPI.getPricePlanList, { list: PricePlan }],
  getPaymentList: [OrderAPI.getPaymentList, { payment: OrderPayment }],
  getBankList: [OrderAPI.getBankList, { bank_list: (banks) => each(OrderBank)(Object.values(banks as object)) }],
  create: [
    () => keep(OrderAPI.create(0, 4, 20_000), 'order', 'order.order_number'),
    { order: Order, ext_info: OrderExtInfo, pay_url: text },
  ],
  getStatus: [() => OrderAPI.getStatus(found.order!), { order: Order }],
  getList: [() => OrderAPI.getList(0), { orders: Order, last_id: int }],
  openVip: [() => OrderAPI.openVip(1)],
  enterNxpay: [OrderAPI.enterNxpay, { url: text }],
  getNxpayBalance: [OrderAPI.getNxpayBalance, { balance: text }],
};

/**
 * Both order lists share these fields; `getIncomeOrderList` spreads them and adds its count of
 * users.
 */
const ledger = { income_order_list: IncomeOrder, last_id: int };
/**
 * `getMy` has a record type as its whole shape, because the fields lie directly in `data`. The
 * list of `getDetails` stands next to `data` instead, so its shape comes third.
 */
const income: Operations<typeof IncomeAPI> = {
  getMy: [IncomeAPI.getMy, Recommend],
  getDetails: [() => IncomeAPI.getDetails(0), {}, { list: RecommendDetail, last_id: int }],
  getOrderList: [() => IncomeAPI.getOrderList(0), ledger],
  getIncomeOrderList: [() => IncomeAPI.getIncomeOrderList(0, [1]), { ...ledger, user_count: int }],
  getAdUrl: [IncomeAPI.getAdUrl, { url: text }],
  getTopUser: [IncomeAPI.getTopUser],
};

/**
 * `clearAll` stands last, so that it can't take away the messages that `getList` reads.
 */
const message: Operations<typeof MessageAPI> = {
  getUnreadCount: [MessageAPI.getUnreadCount, { count: int, chat_not_read: int }],
  getList: [() => MessageAPI.getList(0, []), { list: Message, last_id: int }],
  setReadAll: [MessageAPI.setReadAll],
  clearAll: [MessageAPI.clearAll],
};

/**
 * An entry counts as wrong only when reading it throws. `roleTalksOf` can return nothing for a
 * value that it can't use, so that result is turned into an error here.
 */
const talks = (value: unknown) => {
  const talks = roleTalksOf(value);
  if (!talks) throw new TypeError('holds no talk');
  return talks;
};
/**
 * The later entries form a chain: the uploaded picture becomes the avatar of a saved role, a chat
 * with that role opens a session, and `chatHistory` reads that session. The session is deleted
 * before its role, and both only after everything that needs them. In the same way `roleCollect`
 * gives `collectList` a role to show.
 */
const ai: Operations<typeof AIAPI> = {
  accessInfo: [AIAPI.accessInfo, { access: AIAccessInfo, plans: AIMonthCardPlan }],
  monthCardPlanList: [AIAPI.monthCardPlanList, { list: AIMonthCardPlan }],
  startTrial: [AIAPI.startTrial, { access: AIAccessInfo }],
  openMonthCard: [() => AIAPI.openMonthCard(1), { access: AIAccessInfo }],
  optionList: [AIAPI.optionList, { list: AIOption }],
  plazaList: [() => AIAPI.plazaList(), { list: AIRole, has_more: truth }],
  plazaDetail: [() => AIAPI.plazaDetail(901), { role: AIRole }],
  roleCollect: [() => AIAPI.roleCollect(901), { is_collected: truth, collect_count: int }],
  collectList: [() => AIAPI.collectList(), { list: AIRole, has_more: truth }],
  uploadImage: [() => keep(AIAPI.uploadImage(picture), 'face', 'path'), { path: text }],
  roleSave: [
    () => {
      // Built inside the call, because `found.face` is still undefined while the module loads and
      // is set only by `uploadImage`.
      const fields = { avatar: found.face, nickname: '阿宁', gender: '女', age: '28', relationship: '朋友' };
      return keep(AIAPI.roleSave(fields), 'role', 'role_id');
    },
    { role_id: int },
  ],
  roleList: [AIAPI.roleList, { list: AIRole }],
  sessionList: [
    async () => {
      // The API object has no operation for chatting, so the service is asked directly. The empty
      // session id makes it begin a new talk, whose id comes back in the reply.
      const body = JSON.stringify({ role_id: found.role, session_id: '', message: '你好' });
      // The session store has no part in a plain fetch, so the header has to name the author.
      const reply = await fetch(`${client.service}/ai/chat`, { method: 'POST', headers: { guid: author.guid }, body });
      // Reading the whole text waits for the end of the reply, so the talk is complete before the
      // sessions are listed. Only the part before the first "|" is used; Base64 has no such
      // character, so the split can't cut into it.
      const [begin] = (await reply.text()).split('|');
      // Kept for `chatHistory` and `sessionDelete`. The cast is needed because even a value of
      // type `any` can't be assigned to `never`.
      found.session = JSON.parse(Buffer.from(begin!, 'base64').toString()).session_id as never;
      return AIAPI.sessionList();
    },
    { list: talks },
  ],
  chatHistory: [() => AIAPI.chatHistory(found.role!, found.session!, 1), { list: AIMessage }],
  sessionDelete: [() => AIAPI.sessionDelete(found.role!, found.session!)],
  roleDelete: [() => AIAPI.roleDelete(found.role!)],
};

/**
 * Of the 500 moved to the platform, 100 are taken back, which leaves 400 for
 * `gameTransferAllToBalance` to recover. The balance is asked in between, while the money is
 * there.
 */
const game: Operations<typeof GameAPI> = {
  getList: [GameAPI.getList, { list: gameCategory, promotions: gamePromotion, roll: rollMessage }],
  getEnterUrl: [() => GameAPI.getEnterUrl('YF', 'snake'), { enter_url: text }],
  getPlatformList: [GameAPI.getPlatformList, { list: GamePlatform }],
  balanceTransferToGame: [() => GameAPI.balanceTransferToGame(500, 'YF')],
  getBalance: [() => GameAPI.getBalance('YF'), { balance: text, transferable: text }],
  gameTransferToBalance: [() => GameAPI.gameTransferToBalance(100, 'YF')],
  gameTransferAllToBalance: [GameAPI.gameTransferAllToBalance, { total_money: int, list: recovery }],
};

/**
 * `getConfig` spreads these fields into a larger shape and `getAdList` uses them alone, so both
 * answers are held to the same three types.
 */
const ads = { ads: Ad, video_header_ads: VideoHeaderAd, short_video_ads: ShortVideoAd };

/**
 * `ticketSubmit` needs the path kept from the picture upload and itself keeps the id of the
 * ticket. The list and the chat entries come after it, and a message is sent before the messages
 * are read.
 */
const other: Operations<typeof OtherAPI> = {
  getConfig: [
    OtherAPI.getConfig,
    {
      ...{
        update_server: text,
        res_server: text,
        m3_server: text,
        ts_server: text,
        new_server: text,
        qun: text,
        ...ads,
      },
      splash: SplashAd,
      version: VersionEntry,
    },
  ],
  getAdList: [OtherAPI.getAdList, ads],
  getCategoryList: [OtherAPI.getCategoryList, { list: named }],
  getHotTags: [OtherAPI.getHotTags, { tags: Tag }],
  getTagList: [OtherAPI.getTagList, { tags: Tag }],
  getChannelList: [OtherAPI.getChannelList, { list: Channel }],
  getChannelModules: [
    () => OtherAPI.getChannelModules(1, 1),
    { channel: Channel, list: ChannelModule, has_more: truth },
  ],
  getChannelModuleVideos: [
    () => OtherAPI.getChannelModuleVideos(101, 1),
    { module: ChannelModule, list: VideoModel, has_more: truth },
  ],
  getChannelTagVideos: [() => OtherAPI.getChannelTagVideos(1, ''), { list: VideoModel }],
  getTopicVideo: [() => OtherAPI.getTopicVideo(1, 0, ''), { last_id: int }],
  giftUse: [() => OtherAPI.giftUse('YUNFAN2025'), { days: int }],
  bugReport: [() => OtherAPI.bugReport('没有声音', 1)],
  ticketCategoryList: [OtherAPI.ticketCategoryList, { list: named }],
  ticketUploadImage: [() => keep(OtherAPI.ticketUploadImage(picture), 'proof', 'path'), { path: text }],
  ticketUploadVideo: [() => OtherAPI.ticketUploadVideo({ file: clip }, 12, 'clip.mp4', ''), { path: text }],
  ticketSubmit: [
    () => keep(OtherAPI.ticketSubmit([{ img: found.proof }], 4, '播放时没有声音'), 'ticket', 'ticket.id'),
    { ticket },
  ],
  ticketList: [() => OtherAPI.ticketList(), { list: ticket, last_id: int }],
  ticketChatSend: [() => OtherAPI.ticketChatSend('换了耳机也一样', 1, found.ticket!), { message: ticketMessage }],
  ticketChatMessages: [
    () => OtherAPI.ticketChatMessages(found.ticket!),
    { ticket, messages: ticketMessage, last_id: int },
  ],
  ticketUnreadCount: [OtherAPI.ticketUnreadCount, { unread_count: int }],
};

// `Object.entries` keeps the order in which the tables are named here and in which their entries
// are written, and Vitest runs the tests of a file one after another by default. Moving a name or
// an entry can therefore change what a call finds.
it.each(Object.entries({ user, video, community, social, order, income, message, ai, game, other }))(
  'every %s operation is answered with sound records',
  async (_, operations) => {
    // Collected instead of thrown, so that one run names each operation whose answer is wrong, not
    // just the first.
    const wrong: string[] = [];
    // An entry without shapes falls back to empty ones; its answer must still have code 1 and an
    // empty error.
    for (const [name, [ask, data = {}, beside = {}]] of Object.entries(operations as Operations<object>) as [
      string,
      Asked,
    ][]) {
      // Stands outside the `try`: a call that throws ends the test of this table at once, since
      // later entries may need what it would have left behind.
      const answer = await ask();
      try {
        expect(answer).toMatchObject({ code: 1, error: '' });
        readAnswer(answer.data, data);
        readAnswer(answer, beside);
      } catch (error) {
        // The name goes in front because the error alone wouldn't tell which operation it belongs
        // to.
        wrong.push(`${name}: ${error}`);
      }
    }
    expect(wrong).toEqual([]);
  },
);

// Only a.png and the clip were written during setup, so this path leads to no file. The call must
// resolve with a code that tells of the failure, not reject.
it('a picture that is gone is a failure without a request', async () => {
  expect(await CommunityAPI.uploadImage('/temporary/b.png')).toMatchObject({ code: -66 });
});

// Depends on the answers that the tables have read, so it has to stay behind them and means
// nothing when run alone.
it('every field that a record reads is sent', () => {
  // The account's token stands beside it, and a review or the parts of a post under other names.
  const review = ['username', 'avatar'].flatMap((what) => [`pending_${what}`, `${what}_audit_status`]);
  // `review` comes to pending_username, username_audit_status, pending_avatar and
  // avatar_audit_status.
  const elsewhere = ['token', ...review, 'approved_avatar', 'system_avatar_index'];
  const ofPosts = ['tag_ids', 'post', 'top_module', 'media_list'];
  // Sorted on both sides because only the names count. The comparison works both ways: a field
  // that is no longer sent fails it, and so does a listed exception that the service has begun to
  // send.
  expect(neverSent().sort()).toEqual([...elsewhere, ...ofPosts].sort());
});
