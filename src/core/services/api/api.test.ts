/*
 * Pins down what the endpoint wrappers put on the wire: the path, the exact parameters and the
 * untouched answer. The three senders of NetHelper are replaced by spies, so a call runs through
 * its wrapper and the shared request code and stops just before the network. A table of calls
 * covers the plain endpoints, and separate tests cover repeated removals, files, device details
 * and the extra argument of the account call. Clock, session, configuration and host are set to
 * fixed values before each test, because many requests carry something from them.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { Thread } from '@/domain/models/community';
import { LocalData } from '@/domain/models/local_data';
import type { Host } from '@/platform/contract/host';
import { installHost } from '@/platform/host';
import { ServerConfig } from '../../globals/server_config';
import { SessionStore } from '../../globals/session_store';
import { NetHelper } from '../../network/net_helper';
import { AIAPI } from './api_ai';
import { CommunityAPI } from './api_community';
import { GameAPI } from './api_game';
import { IncomeAPI } from './api_income';
import { MessageAPI } from './api_message';
import { OrderAPI } from './api_order';
import { OtherAPI } from './api_other';
import { SocialAPI } from './api_social';
import { UserAPI } from './api_user';
import { VideoAPI } from './api_video';

/**
 * The last three digits are not zero, so a time cut down to whole seconds would show up as a
 * different value.
 */
const now = 1_700_000_000_123;
/**
 * Most lists send their time as text, but the price plans and payment list send the number itself.
 * The comparison as JSON tells the two apart: "1700000000123" has quotes, 1700000000123 has none.
 */
const ms = String(now);
/**
 * Microseconds as text, made by appending three zeros to the milliseconds: 1700000000123 becomes
 * 1700000000123000.
 */
const us = `${now}000`;

/**
 * One shared object, so that tests can check by identity that a wrapper hands the answer on as it
 * came. Code 1 counts as success, which keeps the shared request code from trying anything again.
 */
const answer = { code: 1 };
/**
 * The spies are set once for all tests. Their default answer has to outlive the clearing before
 * each test, which empties only the recorded calls.
 */
const post = vi.spyOn(NetHelper, 'httpPost').mockResolvedValue(answer);
const postForm = vi.spyOn(NetHelper, 'httpPostFormData').mockResolvedValue(answer);
const postBytes = vi.spyOn(NetHelper, 'httpPostRawBytes').mockResolvedValue(answer);

beforeEach(() => {
  // Without this the calls of earlier cases would still be counted, and both the check for exactly
  // one request and the reading of the first call would fail.
  vi.clearAllMocks();
  // Requests read the clock when they are made, so it has to stand still for their times to equal
  // the texts built from the same number above.
  vi.spyOn(Date, 'now').mockReturnValue(now);
  // The login case expects this tid and the configuration case this mode, 2, as its Mode.
  SessionStore.localData = LocalData.of({ tid: '7', mode: 2 });
  // Version and label go into the configuration request as they are. They also stand in for the
  // device details when the host cannot give any, as the test near the end shows.
  Object.assign(ServerConfig, { appVersion: '1.2', deviceLabel: 'android_b_m_x' });
  // The version differs from the configured 1.2 on purpose of telling sources apart: reports carry
  // 1.3 and android_Yun_F1 when they were filled from here.
  const information = { brand: 'Yun', model: 'F1', version: '1.3' };
  // Only the parts of the host that these calls touch are given, hence the cast. A wrapper that
  // starts to use another part fails here until that part is added.
  installHost({
    system: { information: async () => information },
    files: {
      // A path containing "lost" plays a file that no longer exists; any other path is found.
      stat: async (path: string) => (path.includes('lost') ? null : { path }),
      // The three UTF-8 bytes of this character are E4 BA 91, which make 5LqR in Base64. That is
      // the text the avatar case expects, whatever path it was given.
      read: async () => new TextEncoder().encode('云'),
    },
  } as unknown as Host);
});

/**
 * The call is wrapped in a function so that it runs inside its test, after the clock and the
 * session were set, and not while the table is being built. The parameters must list their keys in
 * the order in which the wrapper sends them.
 */
type Case = [call: () => Promise<unknown>, path: string, params: object];

/**
 * Pairs of rows show where the first page differs from later ones. Fans asked for with 0 send the
 * time t, and with 9 they send last_id 9 without a time. This is not the same everywhere: the
 * community's activity sends last_id 0 as it is, and the list of followed videos sends neither for
 * 0. Check the rows of an endpoint before giving it the paging of another. A new endpoint needs
 * only a row in its family, whose key becomes the title of the group.
 */
const families: Record<string, Case[]> = {
  user: [
    [() => UserAPI.getInfo(), '/user/user_info', {}],
    [() => UserAPI.getInfo({ newlogin: true }), '/user/user_info', { newlogin: true }],
    [() => UserAPI.getPermission(), '/user/permission', {}],
    [() => UserAPI.getExtInfo(5), '/user/user_ext_info', { user_id: 5 }],
    [() => UserAPI.getFollow('update', 0), '/user/follow', { order: 'update' }],
    [() => UserAPI.getFollow('follow', 9, 5), '/user/follow', { order: 'follow', last_id: 9, user_id: 5 }],
    [() => UserAPI.getAuditList(), '/user/audit_list', { t: ms }],
    [() => UserAPI.getWithdrawalList(0, 'bank'), '/user/withdrawal_list', { t: ms, pay_type: 'bank' }],
    [() => UserAPI.getWithdrawalList(9, 'nxpay'), '/user/withdrawal_list', { last_id: 9, pay_type: 'nxpay' }],
    [() => UserAPI.identityCard(), '/user/identity_card', {}],
    [() => UserAPI.getFans(0), '/user/fans', { t: ms }],
    [() => UserAPI.getFans(9), '/user/fans', { last_id: 9 }],
    [() => UserAPI.getFans(0, 5), '/user/fans', { user_id: 5 }],
    [() => UserAPI.getFans(9, 5), '/user/fans', { last_id: 9, user_id: 5 }],
    [
      () => UserAPI.resetPassword('a', 'b', '138', '1234'),
      '/user/modify_password',
      { phone: '138', verify_code: '1234', password: 'a', password2: 'b' },
    ],
    [() => UserAPI.getVerifyCode('138'), '/user/verify_code', { phone: '138' }],
    [
      () => UserAPI.login('138', 'a', ''),
      '/user/login',
      { phone: '138', password: 'a', verify_code: '', tid: '7', newlogin: true },
    ],
    [() => UserAPI.updateAvatar('/temporary/a.jpg'), '/user/update_avatar', { avatar_base64: '5LqR' }],
    [() => UserAPI.bindingPhone('138', '1234'), '/user/binding_phone', { phone: '138', verify_code: '1234' }],
    [() => UserAPI.withdrawal(500, 'bank'), '/user/withdrawal2', { money: 500, pay_type: 'bank' }],
    [() => UserAPI.setPayment('a|b'), '/user/set_payment', { payment: 'a|b' }],
    [() => UserAPI.modify('云'), '/user/user_modify', { username: '云' }],
  ],

  video: [
    [() => VideoAPI.getList(-1), '/video/list', { category: -1 }],
    [() => VideoAPI.getRecommend(3), '/video/list', { category: 3, recommend: true }],
    [() => VideoAPI.getTop24H(3), '/video/top_24h', { category: 3 }],
    [() => VideoAPI.getTop30Days(3), '/video/top', { category: 3 }],
    [() => VideoAPI.getTopLike30Days(3), '/video/top_like', { category: 3 }],
    [() => VideoAPI.getFollow(true, 0), '/video/follow', { long: true }],
    [() => VideoAPI.getFollow(false, 9), '/video/follow', { long: false, last_id: 9 }],
    [() => VideoAPI.getInfo('h'), '/video/info', { hash: 'h' }],
    [() => VideoAPI.getExtInfo('h'), '/video/ext_info', { hash: 'h' }],
    [() => VideoAPI.buy('h'), '/video/buy', { hash: 'h' }],
    [() => VideoAPI.buyList(true, 9), '/video/buy_list', { last_id: 9, long: true }],
    [() => VideoAPI.getMyList(true, 0), '/video/my', { long: true }],
    [() => VideoAPI.myPaidList(-2), '/video/my_paid_list', { last_id: -2 }],
    [() => VideoAPI.myPaidOrderList(4, 0), '/video/my_paid_order_list', { video_id: 4 }],
    [() => VideoAPI.myPaidOrderList(-1, -1), '/video/my_paid_order_list', {}],
    [() => VideoAPI.getUserList(5, false, 9), '/video/user', { user_id: 5, long: false, last_id: 9 }],
    [() => VideoAPI.search('云', 'new', true, 0), '/video/search', { keyword: '云', sort: 'new', long: true }],
    [
      () => VideoAPI.search('云', 'new', true, 9),
      '/video/search',
      { keyword: '云', sort: 'new', long: true, last_id: 9, limit: 10 },
    ],
    [
      () => VideoAPI.add('t', 3, 'm', ['a'], 100, 30),
      '/video/add',
      { title: 't', category: 3, md5: 'm', tags: ['a'], price: 100, preview_time: 30 },
    ],
  ],

  community: [
    [() => CommunityAPI.getCategorys(), '/community/category', {}],
    [() => CommunityAPI.getTags(), '/community/tags', {}],
    [() => CommunityAPI.getList(3, 0), '/community/list', { category: 3, t: ms }],
    [() => CommunityAPI.getList(3, 9, 1), '/community/list', { category: 3, last_id: 9, charge_type: 1 }],
    [() => CommunityAPI.getHotList(), '/community/list_hot', {}],
    [() => CommunityAPI.getFollowList(0), '/community/list_follow', { t: ms }],
    [() => CommunityAPI.getUserList(5, 0), '/community/list_user', { category: 0, user_id: 5, t: ms }],
    [() => CommunityAPI.getUserList(5, 9), '/community/list_user', { category: 0, last_id: 9, user_id: 5 }],
    [() => CommunityAPI.getMyList(0), '/community/my_list', { category: 0 }],
    [() => CommunityAPI.getMyList(9), '/community/my_list', { last_id: 9, category: 0 }],
    [() => CommunityAPI.getActivity(0), '/community/activity', { last_id: 0 }],
    [() => CommunityAPI.discover([]), '/community/discover', {}],
    [() => CommunityAPI.discover([4]), '/community/discover', { exclude_ids: [4] }],
    [() => CommunityAPI.getRank('like'), '/community/rank', { type: 'like' }],
    [() => CommunityAPI.search('云', 0, 'new'), '/community/search', { keyword: '云', sort: 'new', last_id: 0 }],
    [() => CommunityAPI.getInfo('h'), '/community/get', { hash: 'h' }],
    [() => CommunityAPI.getInfoById(4), '/community/get', { post_id: 4 }],
    [() => CommunityAPI.buy('h'), '/community/buy', { hash: 'h' }],
    [() => CommunityAPI.like('h'), '/community/like', { hash: 'h' }],
    [() => CommunityAPI.unlike('h'), '/community/unlike', { hash: 'h' }],
    [() => CommunityAPI.getCommentList('h', 0), '/community/comment_get', { post_hash: 'h' }],
    [() => CommunityAPI.addComment('h', 'c'), '/community/comment_add', { post_hash: 'h', content: 'c' }],
    [
      () => CommunityAPI.add(Thread.of({ category: 3, content: 'c', title: ' ' })),
      '/community/add',
      { category: 3, content: 'c', media: [] },
    ],
    [
      () => CommunityAPI.add(Thread.of({ category: 3, content: 'c', title: ' t ', tag_ids: [1], media: ['m'] })),
      '/community/add',
      { category: 3, content: 'c', media: ['m'], title: 't', tag_ids: [1] },
    ],
  ],

  social: [
    [() => SocialAPI.getFollowTopUsers(), '/follow/top', { t: us }],
    [() => SocialAPI.addFollow(5), '/follow/add', { user_id: 5 }],
    [() => SocialAPI.removeFollow(5), '/follow/remove', { user_id: 5 }],
    [() => SocialAPI.addLike('h'), '/like/add', { hash: 'h' }],
    [() => SocialAPI.removeLike('h'), '/like/remove', { hash: 'h' }],
    [() => SocialAPI.addFavorite('h'), '/favorites/add', { hash: 'h' }],
    [() => SocialAPI.removeFavorite('h'), '/favorites/remove', { hash: 'h' }],
    [() => SocialAPI.removeFavorite('h', true), '/favorites/remove', { all: true }],
    [() => SocialAPI.removeFavorite('h', true, ['a']), '/favorites/remove', { list: ['a'] }],
    [() => SocialAPI.getFavoriteList(0), '/favorites/list', { t: ms }],
    [() => SocialAPI.addHistory('h', 0.5), '/history/add', { hash: 'h', position: 0.5 }],
    [() => SocialAPI.removeHistory(false, []), '/history/remove', { hash: '' }],
    [() => SocialAPI.getHistoryList(9), '/history/list', { last_id: 9 }],
    [() => SocialAPI.getCommentList('h', 0), '/comment/get', { video_hash: 'h', t: ms }],
    [() => SocialAPI.addComment('h', 'c'), '/comment/add', { video_hash: 'h', content: 'c' }],
  ],

  'order, income and message': [
    [() => OrderAPI.getPricePlanList(), '/price_plan/list', { t: now }],
    [() => OrderAPI.getPaymentList(), '/order/payment_list', { t: now }],
    [() => OrderAPI.getBankList(), '/order/bank_list', { t: ms }],
    [() => OrderAPI.create(1, 2, 300), '/order/create', { plan_id: 1, payment: 2, money: 300 }],
    [() => OrderAPI.getStatus('n'), '/order/status', { order_number: 'n' }],
    [() => OrderAPI.getList(0, 1), '/order/list', { t: ms, order_type: 1 }],
    [() => OrderAPI.getList(9), '/order/list', { last_id: 9 }],
    [() => OrderAPI.openVip(3), '/order/open_vip', { plan: '3' }],
    [() => OrderAPI.enterNxpay(), '/order/user_enter_nxpay', {}],
    [() => OrderAPI.getNxpayBalance(), '/order/get_user_nxpay_balance', {}],
    [() => IncomeAPI.getMy(), '/income/my', {}],
    [() => IncomeAPI.getDetails(-1), '/income/details', {}],
    [() => IncomeAPI.getOrderList(9), '/income/income_order_list', { last_id: 9 }],
    [() => IncomeAPI.getIncomeOrderList(-1, [3, 4]), '/income/income_order_list', { last_id: -1, type: [3, 4] }],
    [() => IncomeAPI.getAdUrl(), '/income/get_ad_url', { t: us }],
    [() => IncomeAPI.getTopUser(), '/income/top_user', { t: us }],
    [() => MessageAPI.getUnreadCount(), '/message/not_read', { t: us }],
    [() => MessageAPI.getList(0, []), '/message/list', {}],
    [() => MessageAPI.getList(9, [1]), '/message/list', { last_id: 9, types: [1] }],
    [() => MessageAPI.setReadAll(), '/message/read_all', { t: us }],
    [() => MessageAPI.clearAll(), '/message/clear_all', { t: us }],
  ],

  'AI and game': [
    [() => AIAPI.roleList(), '/ai/role_list', {}],
    [() => AIAPI.plazaList(undefined, '', ''), '/ai/role_plaza_list', {}],
    [
      () => AIAPI.plazaList(0, '温柔', '朋友'),
      '/ai/role_plaza_list',
      { last_id: 0, personality_tag: '温柔', relationship: '朋友' },
    ],
    [() => AIAPI.plazaDetail(4), '/ai/role_plaza_detail', { role_id: 4 }],
    [() => AIAPI.roleCollect(4), '/ai/role_collect', { role_id: 4 }],
    [() => AIAPI.collectList(), '/ai/role_collect_list', {}],
    [() => AIAPI.roleSave({ nickname: 'n', option_ids: '1|2' }), '/ai/role_save', { nickname: 'n', option_ids: '1|2' }],
    [() => AIAPI.roleDelete(4), '/ai/role_delete', { role_id: 4 }],
    [() => AIAPI.optionList(), '/ai/option_list', {}],
    [() => AIAPI.sessionList(4), '/ai/session_list', { role_id: 4 }],
    [() => AIAPI.sessionDelete(4, 's'), '/ai/session_delete', { role_id: 4, session_id: 's' }],
    [() => AIAPI.chatHistory(4, 's', 1), '/ai/chat_history', { role_id: 4, session_id: 's', page: 1 }],
    [() => AIAPI.accessInfo(), '/ai/access_info', {}],
    [() => AIAPI.startTrial(), '/ai/start_trial', {}],
    [() => AIAPI.monthCardPlanList(), '/ai/month_card_plan_list', {}],
    [() => AIAPI.openMonthCard(2), '/ai/open_month_card', { plan_id: 2 }],
    [() => GameAPI.getList(), '/game/list_v2', { t: us }],
    [
      () => GameAPI.getEnterUrl('P', 'G'),
      '/game/enter_url',
      { platform_code: 'P', game_code: 'G', gameCorp: 'P', gameId: 'G' },
    ],
    [() => GameAPI.getPlatformList(), '/game/platform_list', { t: us }],
    [() => GameAPI.getBalance('P'), '/game/game_balance', { t: us, platform_code: 'P' }],
    [() => GameAPI.balanceTransferToGame(5, 'P'), '/game/balance_transfer_to_game', { money: 5, platform_code: 'P' }],
    [() => GameAPI.gameTransferToBalance(5, 'P'), '/game/game_transfer_to_balance', { money: 5, platform_code: 'P' }],
    [() => GameAPI.gameTransferAllToBalance(), '/game/game_transfer_all_to_balance', {}],
  ],

  other: [
    [() => OtherAPI.getConfig(), '/config', { AppVersion: '1.2', Mode: 2, Device: 'android_b_m_x', t: us }],
    [() => OtherAPI.getAdList(), '/ad/list', {}],
    [() => OtherAPI.getCategoryList(), '/category/list', { t: us }],
    [() => OtherAPI.getHotTags(), '/tag/hot', { t: us }],
    [() => OtherAPI.getTagList(), '/tag/list', { t: us }],
    [() => OtherAPI.getChannelList(), '/channel/list', {}],
    [() => OtherAPI.getChannelModules(1, 2), '/channel/modules', { channel_id: 1, page: 2 }],
    [() => OtherAPI.getChannelModuleVideos(1, 2), '/channel/module/video', { module_id: 1, page: 2 }],
    [() => OtherAPI.getChannelTagVideos(1, ''), '/channel/module/video', { channel_id: 1 }],
    [() => OtherAPI.getTopicVideo(1, 0, ''), '/topic/video', { topic: 1 }],
    [() => OtherAPI.getTopicVideo(1, 9, 'a'), '/topic/video', { topic: 1, tag: 'a', last_id: 9 }],
    [() => OtherAPI.giftUse('k'), '/gift/use', { key: 'k' }],
    [
      () => OtherAPI.bugReport('m', 1),
      '/bug_report',
      { message: 'm', bug_type: 1, app_device: 'android_Yun_F1', app_version: '1.3' },
    ],
    [() => OtherAPI.ticketUnreadCount(), '/im/ticket_unread_count', {}],
    [() => OtherAPI.ticketCategoryList(), '/im/ticket_category_list', {}],
    [() => OtherAPI.ticketList(), '/im/ticket_list', {}],
    [() => OtherAPI.ticketChatMessages(4, 9), '/im/ticket_chat_messages', { ticket_id: 4, last_id: 9 }],
    [() => OtherAPI.ticketChatSend('c', 1, 4), '/im/ticket_chat_send', { ticket_id: 4, message_type: 1, content: 'c' }],
    [
      () => OtherAPI.ticketSubmit([], 2, 'd'),
      '/im/ticket_submit',
      { category: 2, description: 'd', app_device: 'android_Yun_F1', app_version: '1.3' },
    ],
    [
      () => OtherAPI.ticketSubmit([{ path: 'p' }], 2, 'd', { order: 1 }),
      '/im/ticket_submit',
      {
        category: 2,
        description: 'd',
        attachment: [{ path: 'p' }],
        related_info: { order: 1 },
        app_device: 'android_Yun_F1',
        app_version: '1.3',
      },
    ],
  ],
};

// The key of a family fills the title, so the callback has no use for it and takes just the cases.
describe.each(Object.entries(families))('%s endpoints', (_, cases) => {
  // The columns change places because the title takes its two texts from the front: path and
  // parameters come first, the function last. The parameters become JSON here already, which
  // serves both as title and as the expected value.
  it.each(cases.map((each) => [each[1], JSON.stringify(each[2]), each[0]] as const))(
    '%s sends %s',
    async (path, params, call) => {
      // Identity, not equality: a wrapper that copied or reshaped the answer would fail even with
      // the same content.
      expect(await call()).toBe(answer);
      // A second request, such as a needless repetition after a success, is a failure too.
      expect(post).toHaveBeenCalledOnce();
      // The sender takes the parameters first and the path second, the other way round from the
      // table.
      const [sent, to] = post.mock.calls[0]!;
      // Comparing JSON shows what would really be sent. Keys that are undefined disappear, so
      // plazaList(undefined, '', '') must come out as {}. It is also stricter than comparing
      // objects: the order of keys counts, and 3 is not "3", which matters for openVip(3) with its
      // plan "3".
      expect([to, JSON.stringify(sent)]).toEqual([path, params]);
    },
  );
});

it('a removal whose answer was lost is sent once more, one that took too long is not', async () => {
  // This answer serves a single request. The repetition gets the default one again, so receiving
  // the shared object proves that a second request went out.
  post.mockResolvedValueOnce({ code: -66, error_type: 'network' });
  expect(await MessageAPI.clearAll()).toBe(answer);
  // After a timeout the failure itself comes back to the caller, although another request would
  // have been answered with success.
  post.mockResolvedValueOnce({ code: -66, error_type: 'timeout' });
  expect((await MessageAPI.clearAll()).code).toBe(-66);
  // Two requests for the lost answer and one for the timeout.
  expect(post).toHaveBeenCalledTimes(3);
});

describe('files', () => {
  // The functions are handed over bare, detached from their objects, so these wrappers must not
  // rely on `this`.
  it.each([
    [CommunityAPI.uploadImage, '/community/upload'],
    [AIAPI.uploadImage, '/ai/upload'],
    [OtherAPI.ticketUploadImage, '/im/ticket_upload'],
  ])('%o sends a picture to %s', async (upload, path) => {
    const file = '/temporary/picked/a.jpg';
    expect(await upload(file)).toBe(answer);
    // The form's file name is the last part of the path, while the file itself is named by its
    // whole path.
    expect(postForm).toHaveBeenCalledWith([{ name: 'file', filename: 'a.jpg', file }], path);
  });

  // Both ways of sending a picture are tried: as a form, and as Base64 among the ordinary
  // parameters. Each must look for the file first and answer with the same failure.
  it('that are gone are a failure without a request', async () => {
    const failure = { code: -66, error: '上传失败: 文件不存在' };
    expect(await CommunityAPI.uploadImage('/temporary/lost.jpg')).toEqual(failure);
    expect(await UserAPI.updateAvatar('/temporary/lost.jpg')).toEqual(failure);
    // Looks at both senders, since the image would have gone through one and the avatar through
    // the other.
    expect([post.mock.calls, postForm.mock.calls]).toEqual([[], []]);
  });

  // Without a type the ending of the name decides, in capitals as well: A.MOV becomes
  // video/quicktime. A type that is given wins over the ending, so c.mov stays video/webm.
  it.each([
    ['A.MOV', '', 'video/quicktime'],
    ['b.mp4', '', 'video/mp4'],
    ['c.mov', 'video/webm', 'video/webm'],
  ])('the video %s of the type "%s" is sent as %s', async (name, type, sent) => {
    const bytes = new Uint8Array(3);
    // Duration and name travel as headers beside the raw bytes. The number 30 becomes text, and
    // the name is percent-encoded because a header cannot carry such characters directly: "云
    // b.mp4" turns into %E4%BA%91%20b.mp4.
    await OtherAPI.ticketUploadVideo(bytes, 30, `云 ${name}`, type);
    expect(postBytes).toHaveBeenCalledWith(bytes, sent, {
      'x-video-duration': '30',
      'x-file-name': `%E4%BA%91%20${name}`,
    });
  });
});

it('a report is sent also when the device says nothing about itself', async () => {
  // Replaces the host for this test alone; the setup before the next one installs the full one
  // again. Earlier cases have already received the device details, so the test also relies on the
  // report asking for them anew.
  installHost({ system: { information: () => Promise.reject(new Error('no link')) } } as unknown as Host);
  await OtherAPI.bugReport('m', 1);
  // Only the two fields that fall back to the configuration are compared: its label, and version
  // 1.2 instead of the host's 1.3.
  expect(post.mock.calls[0]?.[0]).toMatchObject({ app_device: 'android_b_m_x', app_version: '1.2' });
});

it('only the account call carries an identity card', async () => {
  await UserAPI.getInfo({ qrLoginSignature: 'q' });
  // The signature travels as a third argument beside empty parameters, unlike newlogin, which is
  // an ordinary parameter. The table reads just the first two arguments, so this one needs its own
  // test.
  expect(post).toHaveBeenCalledWith({}, '/user/user_info', { qrLoginSignature: 'q' });
});
