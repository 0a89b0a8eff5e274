/*
 * Lets one try what the surrounding application does with dialogs, new windows, phone links, the
 * console and reloading, and writes the outcome into one status line.
 */
import { el, show } from './kit.js';

/** What a page may ask of the application around it, one button each. */
const answer = el('p', { class: 'card', role: 'status', 'data-testid': 'answer' }, '按一个按钮试试');
const tell = (value) => {
  answer.textContent = String(value);
};

const trials = {
  // alert returns undefined, so `??` supplies the text once the dialog is closed.
  提示: () => tell(alert('这是一条提示') ?? '已关闭'),
  确认: () => tell(confirm('要继续吗？') ? '选择了继续' : '选择了取消'),
  输入: () => tell(prompt('怎么称呼你？', '云友') ?? '没有输入'),
  新窗口: () => tell(open('/help') ? '打开了新窗口' : '新窗口被拦下了'),
  打电话: () => {
    location.href = 'tel:10000';
  },
  控制台: () => tell(console.log('来自网页的一行') ?? '写了一行'),
  刷新: () => location.reload(),
};

show(
  el('h1', {}, '网页能力'),
  answer,
  el(
    'section',
    { class: 'amounts' },
    ...Object.entries(trials).map(([name, onclick]) => el('button', { onclick }, name)),
  ),
);
