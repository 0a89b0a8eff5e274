/*
 * Runs a puzzle of nine squares cut from one photo. order tells which part lies at each place; the
 * buttons themselves stay put, and a press swaps entries in order and repaints. It is solved when
 * every part's number equals its place.
 */
import { el } from '../kit.js';
import { random, shuffled, table } from './table.js';

const SIDE = 3;
const PHOTOS = [
  'covers/beach',
  'covers/lighthouse',
  'covers/aurora',
  'covers/ramen',
  'covers/whale',
  'covers/balloons',
];
const grid = el('div', { class: 'grid', style: `grid-template-columns: repeat(${SIDE}, 1fr); gap: 2px` });
let order;
let chosen;
let moves;

const game = table({
  field: grid,
  hint: '点两块，交换它们的位置',
  start() {
    const photo = `/pages/media/${PHOTOS[random(PHOTOS.length)]}.webp`;
    const pieces = Array.from({ length: SIDE * SIDE }, (_, at) => at);
    // Mixed again if it happens to come out solved.
    do order = shuffled(pieces);
    while (order.every((each, at) => each === at));
    chosen = undefined;
    moves = 0;
    grid.replaceChildren(...pieces.map((at) => piece(at, photo)));
    paint();
  },
});

function piece(at, photo) {
  const button = el('button', { style: `background-image: url(${photo}); background-size: auto 300%` });
  button.onclick = () => press(at);
  return button;
}

function press(at) {
  if (chosen === undefined) chosen = at;
  else {
    // Pressing the chosen square again only lets go of it and costs no move.
    if (chosen !== at) {
      [order[chosen], order[at]] = [order[at], order[chosen]];
      moves += 1;
    }
    chosen = undefined;
  }
  paint();
  if (order.every((each, place) => each === place)) {
    // Five swaps give 200 - 40 = 160 points; from 24 on it is 10.
    game.score(Math.max(10, 200 - moves * 8));
    game.over('拼好了');
  }
}

function paint() {
  for (const [at, button] of [...grid.children].entries()) {
    const part = order[at];
    // The photo is wide; its middle square is what gets cut up.
    const x = 26.9 + ((part % SIDE) * 46.2) / (SIDE - 1);
    // Part 7 is in the middle of the last row: x is 26.9 + 23.1 = 50% and y is 100%.
    button.style.backgroundPosition = `${x}% ${(Math.floor(part / SIDE) * 100) / (SIDE - 1)}%`;
    button.style.outline = at === chosen ? '3px solid #ffd25e' : '';
    button.ariaLabel = `第 ${at + 1} 格`;
  }
}
