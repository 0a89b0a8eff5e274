/*
 * Pins down how the record models read loosely shaped JSON. `fromJson` fills in defaults for
 * missing keys, converts what a field tolerates and throws a `RecordError` for a wrong type in a
 * strict key. `parseList` builds on that throw: it drops the failing row and reports the reason.
 * Tables of type, JSON and expected values cover most of this. Separate cases then check writing
 * and rereading, the helpers for posts, notices, advertisements and games, and finally the speed
 * of parsing.
 */
import { describe, expect, it } from 'vitest';
import { Ad, ShortVideoAd } from './models/ad';
import { Recommend } from './models/agent';
import { Announcement, AnnouncementData } from './models/announcement';
import { AppConfig } from './models/app_config';
import { Channel, ChannelModule } from './models/channel';
import { Comment, CommunityCategory, communityPostArguments, Thread } from './models/community';
import { Game, GameHistory } from './models/game';
import { LocalData } from './models/local_data';
import { Message } from './models/message';
import { Order, OrderBank, OrderExtInfo, OrderPayment, PricePlan } from './models/order';
import { AuditRecord, ProfileAuditStatusX, User, UserPermission } from './models/user';
import { VideoModel, VideoModelExtInfo } from './models/video';
import { parseList } from './parse';

// Strictness belongs to the field, not to the kind of value: the text '7' fails as a user's `id`,
// yet a post's `title` of 123 is read as '123' further down.
describe('a strict key', () => {
  // The third column is the path from the outermost record, so a nested reader's failure must gain
  // the names of its parents: a bad `follow` two levels down is reported as
  // `ext_info.user_ext_info.follow`.
  it.each([
    [User, { id: '7' }, 'id'],
    [User, { ext_info: { fans: 'many' } }, 'ext_info.fans'],
    [UserPermission, { is_agent: 1 }, 'is_agent'],
    [VideoModel, { price: '100' }, 'price'],
    [VideoModel, { ext_info: { user_ext_info: { follow: [] } } }, 'ext_info.user_ext_info.follow'],
    [Thread, { content: 5 }, 'content'],
    [Thread, { ext_info: { user_ext_info: { fans: 'many' } } }, 'ext_info.user_ext_info.fans'],
    [Order, { price: 12.5 }, 'price'],
    [Order, { user_id: '9' }, 'user_id'],
    [PricePlan, { price_origin: '9' }, 'price_origin'],
    [ShortVideoAd, { plan: 'a' }, 'plan'],
    [Message, { ext_info: { post: 'x' } }, 'ext_info.post'],
  ])('fails the parse with its name (%#)', (type, json, key) => {
    expect(() => type.fromJson(json)).toThrow(expect.objectContaining({ name: 'RecordError', key }));
  });

  // The message may name the key and the kind of value but not its content, since a token could
  // otherwise end up wherever errors are shown or logged.
  it('never shows the value', () => {
    expect(() => User.fromJson({ token: { secret: 'abc' } })).toThrow('"token" must be a text, not an object');
    // At the root there is no key to name, so the message speaks of "The value", and undefined
    // reads as "missing".
    expect(() => User.fromJson(undefined)).toThrow('The value must be an object, not missing');
  });
});

it('a list with one malformed row gives the others and tells which was wrong', () => {
  const skipped: string[] = [];
  // Five entries give two rows and two reasons. The text '2' and the bare 4 are reported, while
  // null is dropped without a report.
  const rows = parseList([{ id: 1 }, { id: '2' }, null, 4, { id: 5 }], VideoModel.fromJson, (reason) =>
    skipped.push(reason.message),
  );
  expect(rows.map((video) => video.id)).toEqual([1, 5]);
  expect(skipped).toEqual(['"id" must be a whole number, not a string', 'The value must be an object, not a number']);
});

describe('fields read from what the service sends', () => {
  // What a user holds when the service sends nothing. The first two rows below share it, so for
  // `id`, `username` and `ext_info` a null must count the same as a missing key.
  const empty = { token: '', id: 0, username: '', system_avatar_index: -1, username_audit_status: 'none', payment: '' };

  // Similar input is read differently from field to field. A like counts when it is 1 but not when
  // it is true. The sum '25.00' gives 0 for a bank transfer, which wants a whole number, while an
  // agent's '2500.00' gives 2500 and 12.9 is cut to 12. An advertisement even tells null from
  // missing: `status` becomes -1 for null and 0 without the key. Sharing one lenient reader among
  // these fields would break some of the rows.
  it.each([
    ['user without keys', User, {}, empty],
    ['user with nulls', User, { id: null, username: null, ext_info: null }, empty],
    ['followed user', User, { ext_info: { fans: 3, is_follow: 1 } }, { ext_info: { fans: 3, is_follow: true } }],
    ['audit record', AuditRecord, {}, { status: 'pending', complete_time: null }],
    ['video', VideoModel, { add_time: 5 }, { add_time: 5, preview_time: 0, ext_info: VideoModelExtInfo.empty }],
    ['author without a name', VideoModel, { ext_info: { user_id: 42 } }, { ext_info: { user_name: '无名大侠42' } }],
    ['like as a truth value', VideoModel, { ext_info: { is_like: true } }, { ext_info: { is_like: false } }],
    ['like as a number', VideoModel, { ext_info: { is_like: 1 } }, { ext_info: { is_like: true } }],
    [
      'author whom the viewer follows',
      VideoModel,
      { ext_info: { is_follow: 1, user_ext_info: { fans: 2 } } },
      { ext_info: { user_ext_info: { fans: 2, is_follow: true } } },
    ],
    ['post without an author', Thread, { ext_info: {} }, { ext_info: { user_name: '无名大侠0' } }],
    ['post with a number as title', Thread, { title: 123, post_type: '1' }, { title: '123', post_type: 1 }],
    ['comment', Comment, { is_virtual: '1', gift_amount: 1.5 }, { is_virtual: false, gift_amount: 1.5 }],
    [
      'comment with its user',
      Comment,
      { display_name: ' ', commit_user: { username: '小云', avatar: 'a' } },
      { display_name: '小云', avatar: 'a' },
    ],
    ['board', CommunityCategory, { show_index: null, showIndex: 5 }, { show_index: 5 }],
    ['bank transfer in whole yuan', OrderExtInfo, { bill_price: '2500' }, { bill_price: 2500 }],
    ['bank transfer without a whole sum', OrderExtInfo, { bill_price: '25.00' }, { bill_price: 0 }],
    ['payment channel', OrderPayment, {}, { enable: true, balance: null }],
    ['bank in lower case', OrderBank, { name: 'x', BankCode: 'y' }, { Name: '', BankCode: 'y' }],
    ['channel', Channel, { is_system_default: 1, tags: [3, 'a'] }, { is_system_default: false, tags: ['3', 'a'] }],
    ['channel floor', ChannelModule, { videos: [{ id: 1 }, 4, { id: 'x' }] }, { videos: [{ id: 1 }] }],
    ['agent', Recommend, { all_total: '2500.00', today_total: 12.9 }, { all_total: 2500, today_total: 12 }],
    ['message', Message, {}, { ext_info: { user: User.system, post: Thread.empty, video: VideoModel.empty } }],
    ['advertisement', Ad, { plan: 12.9, jump_type: 'x', status: null }, { plan: 12, jump_type: 0, status: -1 }],
    ['advertisement without keys', Ad, {}, { plan: 0, jump_type: null, status: 0, ext_info: {} }],
    ['advertisement with texts', Ad, { plan: '7', jump_type: '3' }, { plan: '7', jump_type: 3 }],
    ['settings as JSON text', ShortVideoAd, { ext_info: '{"video_hash":"h"}' }, { ext_info: { video_hash: 'h' } }],
    ['settings as broken text', ShortVideoAd, { ext_info: '{' }, { status: 1, ext_info: { video_hash: '' } }],
    [
      'configuration with a malformed advertisement',
      AppConfig,
      { ads: [5, { id: 'x' }, { id: 2 }], splash: null },
      { ads: [{ id: 2 }], splash: [], short_video_ads: [] },
    ],
    [
      'device record',
      LocalData,
      { player_volume: 1, played_videoids: [3, 4.5], qr_login_signature: 'old' },
      { mode: 1, agent: '0', theme: 'System', played_videoids: [3, 4], qr_login_signature: 'old' },
    ],
  ])('%s', (_, type, json, expected) => {
    // `toMatchObject` ignores extra keys in objects but compares the length of arrays, so `videos:
    // [{ id: 1 }]` also proves that the malformed rows are gone.
    expect(type.fromJson(json)).toMatchObject(expected);
  });
});

describe('the review of a profile', () => {
  // The state of a review can come from several places. Once `profile_review` is there, even
  // empty, it outranks the flat `username_audit_status`: 'rejected' beside `{}` gives 'none'.
  // Inside it a `status` of 0 means pending and 1 approved, whereas a flat `audit_status` of 1
  // marks both name and avatar as pending.
  it.each([
    [{ audit_status: 1 }, { username_audit_status: 'pending', avatar_audit_status: 'pending' }],
    [
      { profile_review: { username: { value: '新名', status: 1 } } },
      { username_audit_status: 'approved', pending_username: '新名' },
    ],
    [{ profile_review: { username: { status: 0 } } }, { username_audit_status: 'pending' }],
    [{ profile_review: {}, username_audit_status: 'rejected' }, { username_audit_status: 'none' }],
    [
      { profile_review_status: 0, name: 'a.png' },
      { pending_avatar: 'a.png', avatar_audit_status: 'pending' },
    ],
    [
      { profile_review: { avatar_approved: { value: 'b' } } },
      { approved_avatar: 'b', avatar_audit_status: 'approved' },
    ],
    [{ ext_info: { system_avatar: '3' } }, { system_avatar_index: 3 }],
    [{ system_avatar_index: 2.7 }, { system_avatar_index: 2 }],
  ])('%j', (json, expected) => {
    expect(User.fromJson(json)).toMatchObject(expected);
  });

  it('knows the words of the service', () => {
    // Words are matched without regard to case or outer spaces. A bare 0 gives 'none' here, unlike
    // the 0 inside `profile_review` above. `map` also hands over the index, which must not affect
    // the result.
    expect([' PASSED ', true, 2, -1, 0, 'wait'].map(ProfileAuditStatusX.parse)).toEqual([
      'approved',
      'none',
      'approved',
      'rejected',
      'none',
      'pending',
    ]);
  });
});

describe('written and read again', () => {
  it('a user keeps the payment account, and never holds a password', () => {
    const user = User.fromJson({ id: 3, payment: 'card|bank', first_pay: true, password: 'p', pending_username: 'n' });
    expect(User.fromJson(User.toJson(user))).toEqual(user);
    // Looks for the key's name in both the record and its written form, so a password must be
    // dropped on reading already, not just on writing.
    expect(JSON.stringify([user, User.toJson(user)])).not.toContain('password');
  });

  it('a device record keeps all but the login signature', () => {
    const device = LocalData.of({ user_guid: 'g', played_videoids: [1], player_volume: 0.5, qr_login_signature: 'q' });
    // The signature is lost in `toJson`: the device record in the table above shows that
    // `fromJson` keeps one it is given.
    expect(LocalData.fromJson(LocalData.toJson(device))).toEqual({ ...device, qr_login_signature: '' });
  });

  it('a game history has no picture', () => {
    expect(GameHistory.toJson(GameHistory.of({ game_id: 1, date: 2, image_url: 'x' }))).toEqual({
      game_id: 1,
      date: 2,
    });
  });
});

describe('posts', () => {
  it('take their media from names and objects', () => {
    const post = Thread.fromApiPost({
      media: [
        'a.jpg',
        '',
        { format: 'video', name: 'v.mp4', path: 'p', image: 'c' },
        { path: '', url: 'u.png', name: 'n' },
        7,
      ],
    });
    // Five entries leave three media, as the empty name and the 7 are dropped. A plain name takes
    // its format from its ending, 'a.jpg' giving 'jpg', but an object without `format` keeps an
    // empty one even when its address is 'u.png'.
    expect(post.media_list.map((media) => [media.name, media.format])).toEqual([
      ['a.jpg', 'jpg'],
      ['v.mp4', 'video'],
      ['u.png', ''],
    ]);
    // The raw list stays as it was sent, so its length and positions need not agree with
    // `media_list`.
    expect(post.media).toHaveLength(5);
    expect(Thread.isLatestEligible(post)).toBe(true);
    // Having a video is not enough: the content type 'novel' rules the post out.
    expect(Thread.isLatestEligible(Thread.fromJson({ content_type: 'novel', video_url: 'v' }))).toBe(false);
  });

  // 32 hexadecimal digits in mixed case; both cases must be accepted and handed back unchanged.
  const hash = '0123456789abcdefABCDEF0123456789';
  it.each([
    [`https://a.b/thread/${hash}?x=1`, { thread_hash: hash }],
    [` ${hash}#top`, { thread_hash: hash }],
    ['123?from=ad', { post_id: 123 }],
    ['/thread/77', { post_id: 77 }],
    ['https://thread/77', null],
    ['0', null],
    ['abc', null],
    ['/thread/', null],
  ])('are found by %s', (link, expected) => {
    expect(communityPostArguments(link)).toEqual(expected);
  });
});

it('notices are grouped by their type', () => {
  // Keys become numbers: '1' and '7' stay, the latter with an empty list. 'news' is no number and
  // 2 holds no list, so both are left out, as is the 'x' within type 1.
  const data = AnnouncementData.fromJson({ 1: [{ id: 1 }, 'x'], 2: {}, 7: [], news: [{ id: 2 }] });
  expect(AnnouncementData.systemAnnouncements(data).map((notice) => notice.id)).toEqual([1]);
  expect([...data.announcements.keys()]).toEqual([1, 7]);
  // The second button is switched on but has no title, so it doesn't count and the notice has a
  // single button.
  const notice = Announcement.of({ button1: true, button_title1: '去看看', button2: true });
  expect([Announcement.hasSingleButton(notice), Announcement.hasTwoButtons(notice)]).toEqual([true, false]);
});

// The name is a fallback for a blank code. A code that names another place decides alone, so
// 'profile_center' loses the popup even with a matching name.
it('an advertisement stands where its code says, an older one where its name says', () => {
  const matches = (values: Partial<Ad>) => Ad.matchesDisplayPosition(Ad.of(values), 'popup');
  expect(matches({ display_position: ' popup ' })).toBe(true);
  expect(matches({ display_position: ' ', name: '弹窗' })).toBe(true);
  expect(matches({ display_position: 'profile_center', name: '弹窗' })).toBe(false);
});

it('a game may be a whole document', () => {
  // Leading spaces, capitals and attributes must not hide the opening tag.
  const game = { url: '  <HTML lang="zh">' } as Game;
  expect([Game.hasHtmlEntry(game), Game.hasHtmlEntry({ ...game, url: 'slot-7' })]).toEqual([true, false]);
});

it('the records of fifty videos take no longer than a few times their JSON', () => {
  const row = {
    id: 41207,
    hash: '0123456789abcdef0123456789abcdef',
    image: 'data/covers/3a2ab21a',
    title: '雨夜里的灯塔与一封没有寄出的信',
    duration: 1284,
    played: 98213,
    add_time: 1767225600000,
    price: 500,
    preview_time: 30,
    check: 1,
    category: 3,
    all_paid: 0,
    buy_count: 12,
    ext_info: {
      user_id: 512,
      user_name: '阿澄',
      user_avatar: 'data/avatars/512',
      tags: ['悬疑', '海边', '夜晚'],
      is_favorites: 0,
      is_follow: 1,
      is_like: 1,
      is_buy: 0,
      you_price: 500,
      like_count: 2210,
      comment_count: 87,
      favorites_count: 340,
      user_ext_info: { long_video_count: 12, short_video_count: 40, like_count: 9000, follow: 31, fans: 12040 },
    },
  };
  // Clones give each row objects of its own, as parsed JSON would, instead of one row met fifty
  // times.
  const page = Array.from({ length: 50 }, () => structuredClone(row));
  // Makes sure that no row is skipped; otherwise the timing below would measure failures rather
  // than records.
  expect(parseList(page, VideoModel.fromJson)).toHaveLength(50);
  // The least of 50 rounds counts, because warming up and pauses of the machine can only add time.
  const best = (work: () => unknown) => {
    let least = Number.POSITIVE_INFINITY;
    for (let round = 0; round < 50; round++) {
      const start = performance.now();
      work();
      least = Math.min(least, performance.now() - start);
    }
    return least;
  };
  const text = JSON.stringify(page);
  // The limit is relative, so it holds on slow and fast machines alike: if `JSON.parse` needs 0.1
  // ms, the records must take less than 0.5 ms.
  expect(best(() => parseList(page, VideoModel.fromJson))).toBeLessThan(5 * best(() => JSON.parse(text)));
});
