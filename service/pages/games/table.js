import { data, el, show } from '../kit.js';

/** The best result so far; a page without an origin has nowhere to keep it. */
function keptBest(key, value) {
  try {
    if (value !== undefined) localStorage.setItem(key, String(value));
    return localStorage.getItem(key) ?? '0';
  } catch {
    return '0';
  }
}

/** The same frame for every game: name, points, best result, and the question whether to play again. */
export function table({ hint, start, field, footer, unit = '得分' }) {
  const key = `best ${data.name}`;
  const points = el('b', { 'data-testid': 'points' }, '0');
  const best = el('b', {}, keptBest(key));
  const place = el('section', { class: 'field' }, field);
  let current = 0;
  show(
    el(
      'header',
      { class: 'head' },
      el('h1', {}, data.name),
      el('div', { class: 'scores' }, el('span', {}, unit, points), el('span', {}, '最佳', best)),
    ),
    place,
    footer ?? el('p', { class: 'hint' }, hint),
  );
  const begin = () => {
    place.querySelector('.over')?.remove();
    score(0);
    start();
  };
  function score(value) {
    current = value;
    points.textContent = String(value);
    if (value <= Number(best.textContent)) return;
    best.textContent = String(value);
    keptBest(key, value);
  }
  function over(text) {
    place.append(
      el(
        'div',
        { class: 'over' },
        el('h2', {}, text),
        el('p', {}, `${unit} ${current}`),
        el('button', { class: 'action', onclick: begin }, '再来一局'),
      ),
    );
  }
  queueMicrotask(begin);
  return { score, over, add: (more) => score(current + more) };
}

/** A sharp canvas of a fixed size in its own units. */
export function canvas(width, height) {
  const element = el('canvas', {
    width: width * 2,
    height: height * 2,
    style: `--width: ${width}; --height: ${height}`,
  });
  const draw = element.getContext('2d');
  draw.scale(2, 2);
  const at = (event) => {
    const box = element.getBoundingClientRect();
    return {
      x: ((event.clientX - box.left) / box.width) * width,
      y: ((event.clientY - box.top) / box.height) * height,
    };
  };
  return { element, draw, at };
}

/** Swipes and arrow keys as "up", "down", "left" and "right"; a touch without a way is "tap". */
export function onSteer(steer) {
  const keys = { ArrowUp: 'up', ArrowDown: 'down', ArrowLeft: 'left', ArrowRight: 'right', ' ': 'tap' };
  let from;
  addEventListener('keydown', (event) => {
    if (!keys[event.key]) return;
    event.preventDefault();
    steer(keys[event.key]);
  });
  addEventListener('pointerdown', (event) => {
    from = event.target.closest('button') ? undefined : event;
  });
  addEventListener('pointermove', (event) => {
    if (!from) return;
    const x = event.clientX - from.clientX;
    const y = event.clientY - from.clientY;
    if (Math.hypot(x, y) < 24) return;
    steer(Math.abs(x) > Math.abs(y) ? (x > 0 ? 'right' : 'left') : y > 0 ? 'down' : 'up');
    // A long stroke steers again from here.
    from = event;
    from.moved = true;
  });
  addEventListener('pointerup', () => {
    if (from && !from.moved) steer('tap');
    from = undefined;
  });
}

/**
 * Calls back in even steps while the page is seen; `every` gives the length of each in milliseconds. Nothing moves
 * before the first touch: the game may still be hidden behind the words that it is loading.
 */
export function steps(every, step) {
  let last = 0;
  const begin = () => {
    for (const name of ['pointerdown', 'keydown']) removeEventListener(name, begin);
    requestAnimationFrame(frame);
  };
  const frame = (time) => {
    requestAnimationFrame(frame);
    if (time - last < every()) return;
    last = time;
    step();
  };
  for (const name of ['pointerdown', 'keydown']) addEventListener(name, begin);
}

export const random = (below) => Math.floor(Math.random() * below);

export function shuffled(list) {
  const mixed = [...list];
  for (let at = mixed.length - 1; at > 0; at--) {
    const other = random(at + 1);
    [mixed[at], mixed[other]] = [mixed[other], mixed[at]];
  }
  return mixed;
}
