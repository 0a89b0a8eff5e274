/*
 * Builds the records that a client shows as advertisements and announcements. Banner ads are
 * mapped afresh on each call from the JSON list, so that {service} in a link becomes the address
 * given; the splash ones are picked out of that same result and cut down to three fields. Ads that
 * belong to films take those films from the caller and share one builder for their common fields.
 * The announcements depend on no caller and are built once, when the module loads.
 */
import { pictureOf } from '../../content';
import advertisements from './advertisements.json';

/** What a tap opens. */
const To = { site: 0, page: 1, vip: 2, topUp: 3, games: 4, live: 5, community: 6, thread: 7, game: 8 } as const;

/** Their pictures have the words in them: tools/artwork draws them from the same list. */
export const adsFor = (address: string) =>
  advertisements.map(({ id, place, title, line = '', ground, opens, url = '' }) => ({
    id,
    name: title,
    description: line || title,
    url: url.replace('{service}', address),
    show: true,
    image_url: ground ? pictureOf(`ads/${id}`) : '',
    video_url: null,
    display_position: place,
    advertisement_type: 1,
    jump_type: To[opens as keyof typeof To],
    weight: 1,
    status: 0,
    plan: 0,
    ext_info: {},
  }));

/** Stand over the whole screen while the client starts. */
export const splashFor = (address: string) =>
  adsFor(address)
    .filter(({ display_position }) => display_position === 'splash')
    .map(({ id, image_url, url }) => ({ id, image_url, target_url: url }));

/**
 * Holds the fields that both kinds of film ad share, so a field added here reaches both. The
 * callers number from 101 and from 201, which keeps the ids apart for up to 100 pre-rolls.
 */
const filmed = (id: number, name: string, picture: string, jump_type: number, ext_info: object) => ({
  id,
  name,
  description: name,
  plan: 0,
  url: '',
  show: true,
  image_url: pictureOf(picture),
  weight: 1,
  display_position: '',
  advertisement_type: 1,
  status: 0,
  display_terminal: 'Android',
  audience: '',
  jump_type,
  ios_url: '',
  android_url: '',
  h5_url: '',
  is_parameter: false,
  jump_column: 0,
  post_category_id: 0,
  post_id: 0,
  ext_info,
});

/** Shown before long videos. */
export const preRolls = (films: { hash: string; image: string }[]) =>
  films.map(({ hash, image }, at) => filmed(101 + at, '会员可跳过广告', image, To.vip, { video_hash: hash }));

/**
 * Takes turns between two offers. The parity of the position picks title, target and button alike,
 * and the three must agree: position 0 gets id 201, the games title and To.games, position 1 gets
 * id 202, the membership title and To.vip.
 */
export const feedAds = (films: { hash: string; image: string }[]) =>
  films.map(({ hash, image }, at) =>
    filmed(
      201 + at,
      at % 2 === 0 ? '云帆小游戏，打开就玩' : '开通会员，离线也能看',
      'banners/gamepad',
      at % 2 ? To.vip : To.games,
      {
        video_hash: hash,
        cover_url: image,
        author_name: '云帆官方',
        author_avatar: '',
        button_text: at % 2 === 0 ? '去玩一局' : '了解会员',
      },
    ),
  );

/**
 * The fields in more are spread last and so win over the defaults: notice 31 swaps display_type 1
 * for 0 and turns on its first button.
 */
const notice = (id: number, type: number, title: string, content: string, more: object = {}) => ({
  id,
  title,
  content,
  announcement_type: type,
  display_style: 2,
  display_terminal: 'Android',
  display_type: 1,
  jump_type: 0,
  status: 1,
  is_parameter: false,
  button1: false,
  button_title1: '',
  button_jump_type1: 0,
  button_jump_column1: 0,
  button_jump_param1: '',
  button2: false,
  button_title2: '',
  button_jump_type2: 0,
  button_jump_column2: 0,
  button_jump_param2: '',
  created_at: null,
  updated_at: null,
  ...more,
});

/** By kind: 1 system, 2 activity, 4 community, 5 games, 6 comments, 7 membership. */
export const NOTICES = {
  1: [
    notice(
      31,
      1,
      '系统公告',
      '<p>欢迎来到云帆！这里的视频、人物和钱都是<b>演示用</b>的，放心逛、放心点。</p><p>新账号的钱包里有 9.90 元演示币，可以试着解锁一集短剧。</p>',
      { display_type: 0, button1: true, button_title1: '去看看', button_jump_type1: 6 },
    ),
    notice(32, 1, '版本小记', '播放更顺滑，启动更快。\\n遇到问题可以在“我的 - 在线客服”告诉我们。'),
  ],
  2: [notice(33, 2, '周末手作周', '发一条手作动态，聊聊你做的东西。')],
  4: [notice(34, 4, '社区公约', '好好说话，注明出处，别替别人做决定。')],
  5: [notice(35, 5, '小游戏 <r>叠叠高塔</r> 上线了，来比比谁更稳', '所有游戏都用演示币，不涉及真实货币。')],
  6: [
    notice(36, 6, '评论审核后显示，请友善发言', '评论会公开显示，请不要留下联系方式。', { display_type: 0 }),
    notice(38, 6, '截图前请遮住他人头像', '转发别人的评论前，先问一声再截图。'),
  ],
  7: [notice(37, 7, '会员立即生效，新买的时长接在到期日之后', '会员用演示币开通，不会扣真实的钱。')],
};
