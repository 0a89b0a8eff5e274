/*
 * Builds the help page from pairs of question and answer, folding each into a details element that
 * shares the name `help`, by which browsers that know such groups keep at most one open, at first
 * the top one.
 */
import { el, show } from './kit.js';

const questions = [
  ['这里的钱是真的吗？', '不是。钱包、会员、打赏和游戏用的都是演示币，不会产生任何真实扣款。'],
  [
    '怎么充值？',
    '在“我的”里点“钱包充值”，选一个金额和支付方式，在打开的页面上确认就会到账。也可以先到 NX 钱包里加一些演示币。',
  ],
  ['付费视频怎么看？', '每个付费视频都能先试看一小段。解锁后会记在“我的购买”里，之后随时可以再看。'],
  ['没有网络还能看吗？', '开通会员后可以把视频缓存到手机，断网时从“下载管理”里打开。'],
  ['换手机以后账号还在吗？', '绑定手机号后，在新手机上用验证码登录即可。旧手机会自动退出。'],
  ['还有别的问题？', '在“我的”里打开在线客服，说说遇到了什么，我们会尽快回复。'],
];

show(
  el('img', { class: 'banner', src: '/pages/media/banners/sail.webp', alt: '' }),
  el('h1', {}, '云帆使用指南'),
  el(
    'section',
    { class: 'card', style: 'padding-block: 4px' },
    ...questions.map(([question, answer], at) =>
      el('details', { name: 'help', open: at === 0 }, el('summary', {}, question), el('p', {}, answer)),
    ),
  ),
);
