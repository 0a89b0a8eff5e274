import { data, el, show } from './kit.js';

async function copy({ target }) {
  await navigator.clipboard.writeText(data.agent);
  target.textContent = '邀请码已复制';
}

show(
  el('img', { class: 'banner', src: '/pages/media/banners/balloons.webp', alt: '' }),
  el('h1', {}, `${data.username} 邀请你来云帆`),
  el('p', { class: 'soft' }, '看短片，追短剧，和有意思的人聊聊天。'),
  el(
    'section',
    { class: 'card' },
    el('p', { class: 'faint', style: 'text-align: center' }, '邀请码'),
    el('p', { class: 'code' }, data.agent),
    el('p', { class: 'faint', style: 'text-align: center' }, '安装时带上邀请码，就会成为 TA 的好友'),
  ),
  el('button', { class: 'action', onclick: copy }, '复制邀请码'),
);
