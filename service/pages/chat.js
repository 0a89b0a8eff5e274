/*
 * Runs a support chat wholly within the page: what the visitor sends is shown at once, and a fixed
 * list supplies the answers in turn, whatever was asked.
 */
import { el, show } from './kit.js';

const name = new URLSearchParams(location.search).get('visitor_name') || '朋友';
const ANSWERS = [
  '好的，我记下了。方便再说一下是什么时候遇到的吗？',
  '明白，我已经转给同事查看，有结果会第一时间告诉您。',
  '收到。还有别的可以帮您吗？',
];
let turn = 0;

const talk = el('section', { class: 'talk', role: 'log' });
const input = el('input', { placeholder: '请描述您的问题', maxlength: 300, 'aria-label': '消息' });

function say(text, own) {
  talk.append(el('p', own ? { class: 'own' } : {}, text));
  talk.scrollTop = talk.scrollHeight;
}

function send(event) {
  event.preventDefault();
  const text = input.value.trim();
  if (text === '') return;
  input.value = '';
  say(text, true);
  // turn only grows and the remainder wraps it, so the fourth message gets the first answer again.
  setTimeout(() => say(ANSWERS[turn++ % ANSWERS.length]), 700);
}

show(talk, el('form', { onsubmit: send }, input, el('button', { class: 'action' }, '发送')));
say(`${name}，您好！这里是云帆在线客服（演示，由程序自动回复），请问有什么可以帮您？`);
