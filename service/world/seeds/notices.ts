import { pictureOf } from '../../content';

const ad = (
  id: number,
  position: string,
  name: string,
  picture: string,
  jump_type: number,
  url = '',
  description = name,
) => ({
  id,
  name,
  description,
  url,
  show: true,
  image_url: picture && pictureOf(picture),
  video_url: null,
  display_position: position,
  advertisement_type: 1,
  jump_type,
  weight: 1,
  status: 0,
  plan: 0,
  ext_info: {},
});

/** What a tap opens. */
const To = { site: 0, page: 1, vip: 2, topUp: 3, games: 4, live: 5, community: 6, thread: 7, game: 8 } as const;

/** Two for each place, so that turns can be seen; the home has its carousel alone, so that films lead. */
export const adsFor = (address: string) => [
  ad(1, 'popup', '新人见面礼', 'tall/presents', To.vip),
  ad(2, 'popup', '周末棋局', 'tall/chess-knight', To.game, 'SG:go'),
  ad(3, 'recommend_page_top_large_image', '跟着风帆去看海', 'banners/sail', To.community, '', '社区里，大家拍下的海'),
  ad(
    4,
    'recommend_page_top_large_image',
    '第一次来云帆？',
    'banners/whale',
    To.page,
    `${address}/help`,
    '一页看懂怎么逛',
  ),
  ad(5, 'recommend_page_top_large_image', '热气球升空', 'banners/balloons', To.live, '', '去直播间，和大家一起看'),
  ad(8, 'long_video_list_embed', '把山折进纸里', 'banners/paper-hills', To.community, '', '手作周，来社区看看'),
  ad(9, 'long_video_list_embed', '开通会员，离线也能看', 'banners/gifts', To.vip),
  ad(10, 'long_video_play_page', '云帆小游戏，打开就玩', 'banners/gamepad', To.games),
  ad(11, 'long_video_play_page', '今晚的月亮', 'banners/moon-eaves', To.live),
  ad(12, 'long_video_play_page_recommend', '扬帆季', 'banners/sail', To.page, `${address}/help`, '海上影像展'),
  ad(13, 'long_video_play_page_recommend', '和鲸鱼打个招呼', 'banners/whale', To.community),
  ad(14, 'player_pause', '歇一会儿，拼张图', 'banners/balloons', To.game, 'YF:jigsaw'),
  ad(15, 'player_pause', '开通会员，可跳过广告', 'banners/gifts', To.vip),
  ad(16, 'short_video_bottom_text', '叠叠高塔上线了，来比比谁更稳', '', To.game, 'XH:tower'),
  ad(17, 'short_video_bottom_text', '充值送会员，首次最多14天', '', To.topUp),
  ad(18, 'community_list_embed', '灯塔来信', 'covers/lighthouse', To.community, '', '征文进行中'),
  ad(19, 'community_list_embed', '一起玩五子连珠', 'covers/gamepad', To.game, 'SG:go'),
  ad(20, 'profile_center', '邀请好友，一起扬帆', 'banners/sail', To.page, '/my/publicity'),
  ad(21, 'profile_center', '纸上群山', 'banners/paper-hills', To.community, '', '手作周'),
  ad(22, 'ai_drama_banner', '鲸歌 · 本周主推短剧', 'banners/whale', To.page, '/ai_drama/rank'),
  ad(23, 'ai_drama_banner', '月下长街 · 古风短剧季', 'banners/moon-eaves', To.page, '/ai_drama/search'),
  ad(24, 'ai_drama_recommend_page', '会员看短剧更省', 'banners/gifts', To.vip),
  ad(25, 'ai_drama_recommend_page', '追剧间隙来一局', 'banners/gamepad', To.games),
];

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
    notice(32, 1, '版本小记', '播放更顺滑，启动更快。\\n遇到问题可以在“我的 - 在线客服”告诉我们。', {
      display_type: 0,
    }),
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
