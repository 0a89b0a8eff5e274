/*
 * The live page: a list of rooms, each opening as a full stage with video, chat and buttons. enter
 * builds the stage, cover lays it over the page with a history entry of its own, and going back
 * removes it. While it stands, listen asks the service for the room's lines every two seconds, and
 * speak sends one through the same hear. tell informs the surrounding application about tabs,
 * login and recharge.
 */
import { data, el, icons, show } from './kit.js';

const query = new URLSearchParams(location.search);
// A missing or unreadable height becomes 0, so the style gets `0px` and not `NaNpx`.
document.documentElement.style.setProperty('--top', `${Number(query.get('safeTopHeight')) || 0}px`);
document.documentElement.style.setProperty('--bottom', `${Number(query.get('safeBottomHeight')) || 0}px`);

/** Tells the application around this page; phones differ in how they listen. */
function tell(action, more = {}) {
  if (window.Android?.onEvent) window.Android.onEvent(action, JSON.stringify(more));
  else window.webkit?.messageHandlers?.onEvent?.postMessage({ action, data: more });
}

async function post(body) {
  // Posts to the full address, because the service finds the speaker by the `guid` in the query;
  // the path alone would make everybody a stranger.
  const reply = await fetch(location.href, { method: 'POST', body: JSON.stringify(body) });
  const answer = await reply.json();
  if (!reply.ok) throw new Error(answer.error);
  return answer;
}

function beat(stage) {
  const heart = el(
    'span',
    { class: 'heart', style: `--drift: ${Math.round(Math.random() * 80 - 60)}px` },
    icons.heart(),
  );
  heart.onanimationend = () => heart.remove();
  stage.append(heart);
}

/** Takes the whole page until one goes back, on the phone or here. */
function cover(stage) {
  const left = () => {
    stage.classList.add('leaving');
    setTimeout(() => stage.remove(), 200);
    tell('showTab');
    tell('liveBack');
  };
  // This entry gives the phone's back key something to take back. The close button calls
  // history.back too, so both ways end in the same popstate and `left` runs once.
  history.pushState({}, '');
  addEventListener('popstate', left, { once: true });
  document.body.append(stage);
  tell('hideTab');
}

const leave = (label) =>
  el('button', { class: 'round', onclick: () => history.back(), 'aria-label': label }, icons.close());

const guide = () =>
  cover(
    el('section', { class: 'stage guide' }, el('iframe', { src: '/help', title: '使用指南' }), leave('关闭使用指南')),
  );

const PAUSE = 2000;

function enter(room) {
  const lines = el('div', { class: 'lines', role: 'log' });
  let shown = '';
  const fill = (all) => {
    // Whoever reads further up stays there until somebody says something.
    if (shown === JSON.stringify(all)) return;
    shown = JSON.stringify(all);
    lines.replaceChildren(...all.map((each) => el('p', {}, el('b', {}, `${each.from}：`), each.text)));
    lines.scrollTop = lines.scrollHeight;
  };
  // The answer holds the room's whole list, not just what is new. Keeping it in `room.lines` lets
  // a later visit start from there.
  const hear = async (said = {}) => {
    const answer = await post({ room: room.id, ...said });
    room.lines = answer.lines;
    fill(room.lines);
  };
  /** What the others say, until one leaves. */
  const listen = async () => {
    // Ends the loop once the stage has been removed. The next call is set only after an answer or
    // a failure, so a slow service doesn't pile up polls, and a lost one is simply tried again.
    if (!stage.isConnected) return;
    await hear().catch(() => {});
    setTimeout(listen, PAUSE);
  };
  const input = el('input', { placeholder: '和大家聊聊…', maxlength: 60, 'aria-label': '发言' });
  const speak = async (event) => {
    event.preventDefault();
    const text = input.value.trim();
    if (text === '') return;
    try {
      await hear({ text });
      // Cleared only after success, so that a failed text stays in the field for another try.
      input.value = '';
    } catch (error) {
      // The refusal is known by the word 登录 in its text, which say in live_rooms.ts supplies;
      // rewording it there would stop the jump to the login.
      if (error.message.includes('登录')) tell('jumpToLogin');
      else fill([...room.lines, { from: '提示', text: '没有发出去，请再试一次' }]);
    }
  };
  const stage = el(
    'section',
    { class: 'stage' },
    el('video', {
      src: `/pages/media/clips/${room.clip}.mp4`,
      poster: `/pages/media/clips/${room.clip}.jpg`,
      autoplay: true,
      loop: true,
      playsinline: true,
      muted: true,
    }),
    el(
      'div',
      { class: 'host' },
      el('div', {}, el('b', {}, room.host), el('br'), el('small', {}, room.title)),
      leave('离开直播间'),
    ),
    lines,
    el(
      'form',
      { class: 'speak', onsubmit: speak },
      input,
      el(
        'button',
        { class: 'round', type: 'button', onclick: () => tell('jumpToRecharge'), 'aria-label': '充值' },
        icons.gift(),
      ),
      el('button', { class: 'round', type: 'button', onclick: () => beat(stage), 'aria-label': '点赞' }, icons.heart()),
    ),
  );
  cover(stage);
  // `el` sets only the attribute, which doesn't mute a video made by script. The property does,
  // and browsers commonly let only muted films start by themselves.
  stage.querySelector('video').muted = true;
  fill(room.lines);
  void listen();
}

const card = (room) =>
  el(
    'button',
    { class: 'room', onclick: () => enter(room) },
    el('img', { src: `/pages/media/clips/${room.clip}.jpg`, alt: '' }),
    el('span', { class: 'tag' }, room.tag),
    el('b', {}, room.title),
    el('small', {}, room.host),
  );

show(
  el('header', {}, el('h1', {}, '演示直播间'), el('button', { onclick: guide }, '使用指南')),
  el('section', { class: 'rooms' }, ...data.rooms.map(card)),
);
