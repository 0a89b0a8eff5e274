/*
 * Shows who invites and the command that opens a new phone with the invitation link, and lets a
 * button copy exactly the command on display.
 */
import { data, el, show } from './kit.js';

const command = `npm start -- --invite "${data.link}"`;

async function copy({ target }) {
  await navigator.clipboard.writeText(command);
  // Reached only once the clipboard has taken the text, so the label doesn't promise a copy that
  // failed.
  target.textContent = '命令已复制';
}

show(
  el('img', { class: 'banner', src: '/pages/media/banners/balloons.webp', alt: '' }),
  el('h1', {}, `${data.username} 邀请你来云帆`),
  el('p', { class: 'soft' }, '看短片，追短剧，和有意思的人聊聊天。'),
  el(
    'section',
    { class: 'card' },
    el('h2', {}, '接受邀请'),
    el('p', { class: 'soft' }, '在这台电脑的云帆文件夹里运行下面的命令，就会打开一部新手机：'),
    el('code', {}, command),
    el('p', { class: 'faint' }, '它连着同一个服务，第一次打开就成为 TA 的好友。'),
  ),
  el('button', { class: 'action', onclick: copy }, '复制命令'),
);
