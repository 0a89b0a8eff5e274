/*
 * Runs a game of swapping gems on a 7 by 7 grid against a clock. gems is one flat list read row by
 * row, so the place below is 7 further on. A press chooses a gem or swaps it with the chosen
 * neighbour, and fall then clears, scores and refills until no three are alike. busy keeps presses
 * out meanwhile and holds back the end of the game.
 */
import { drawing, el } from '../kit.js';
import { random, table } from './table.js';

const SIZE = 7;
const GEMS = [
  ['#ff5d6c', 'M16 3l12 9-5 16H9L4 12z'],
  ['#ffc93c', 'M16 2l4 9 10 1-7 7 2 10-9-5-9 5 2-10-7-7 10-1z'],
  ['#4fd37a', 'M5 5h22v22H5z'],
  ['#4fb3ff', 'M16 2l13 14-13 14L3 16z'],
  ['#b57bff', 'M16 3a13 13 0 1 1 0 26 13 13 0 0 1 0-26z'],
  ['#ff9a4d', 'M16 4l14 24H2z'],
];
const gemOf = ([colour, shape]) =>
  `<svg width="76%" viewBox="0 0 32 32"><path fill="${colour}" stroke="rgb(255 255 255 / 0.55)" stroke-width="1.5" stroke-linejoin="round" d="${shape}"/></svg>`;
const TIME = 60;
const grid = el('div', { class: 'grid', style: `grid-template-columns: repeat(${SIZE}, 1fr)` });
const clock = el('p', { class: 'hint' });
const pause = (time) => new Promise((resolve) => setTimeout(resolve, time));
let gems;
let chosen;
let busy;
let end;

const lineUp = (at, step, length) => Array.from({ length }, (_, each) => at + each * step);

/** All places that lie in a row of three alike. */
function matches() {
  const found = new Set();
  for (let at = 0; at < SIZE * SIZE; at++) {
    // A row may start only in columns 0 to 4, or it would run on into the next line: place 5 would
    // take in 7. Downwards, the last start is place 34.
    const rows = [
      at % SIZE <= SIZE - 3 ? lineUp(at, 1, 3) : undefined,
      at < SIZE * (SIZE - 2) ? lineUp(at, SIZE, 3) : undefined,
    ];
    for (const row of rows) {
      // A run of four is found as two overlapping threes; the set still counts each gem once.
      if (row?.every((each) => gems[each] === gems[at])) for (const each of row) found.add(each);
    }
  }
  return found;
}

const game = table({
  field: grid,
  footer: clock,
  start() {
    do gems = Array.from({ length: SIZE * SIZE }, () => random(GEMS.length));
    while (matches().size > 0);
    chosen = undefined;
    busy = false;
    end = Date.now() + TIME * 1000;
    paint();
  },
});

async function press(at) {
  if (busy || Date.now() > end) return;
  const isBeside = chosen !== undefined && [1, SIZE].includes(Math.abs(chosen - at));
  // Places 6 and 7 differ by 1 but lie at opposite edges, so being one apart also needs the same
  // row.
  const isSameRow = Math.floor(chosen / SIZE) === Math.floor(at / SIZE) || Math.abs(chosen - at) === SIZE;
  if (!isBeside || !isSameRow) {
    chosen = at;
    paint();
    return;
  }
  busy = true;
  const from = chosen;
  chosen = undefined;
  swap(from, at);
  // A swap that lines up nothing is shown briefly and taken back; fall then finds nothing to do.
  if (matches().size === 0) {
    await pause(180);
    swap(from, at);
  }
  await fall();
  busy = false;
}

function swap(a, b) {
  [gems[a], gems[b]] = [gems[b], gems[a]];
  paint();
}

async function fall() {
  for (let chain = 1, found = matches(); found.size > 0; chain++, found = matches()) {
    // Each further round of one fall pays more: three gems give 30 at first, and three more in the
    // second round give 60.
    game.add(found.size * 10 * chain);
    paint(found);
    await pause(220);
    for (let column = 0; column < SIZE; column++) {
      const places = lineUp(column, SIZE, SIZE);
      const kept = places.filter((each) => !found.has(each)).map((each) => gems[each]);
      const fresh = Array.from({ length: SIZE - kept.length }, () => random(GEMS.length));
      // New gems go in above the kept ones, whose order stays, so they seem to drop. Columns don't
      // touch each other, which keeps the places in found right for those still to come.
      [...fresh, ...kept].forEach((gem, row) => {
        gems[places[row]] = gem;
      });
    }
    paint();
    await pause(160);
  }
}

function paint(found = new Set()) {
  grid.replaceChildren(
    ...gems.map((gem, at) =>
      el(
        'button',
        {
          'aria-label': `${Math.floor(at / SIZE) + 1} 行 ${(at % SIZE) + 1} 列`,
          style: `opacity: ${found.has(at) ? 0.2 : 1}; outline: ${at === chosen ? '2px solid #ffd25e' : 'none'}`,
          onclick: () => press(at),
        },
        drawing(gemOf(GEMS[gem])),
      ),
    ),
  );
}

setInterval(() => {
  if (!end) return;
  const left = Math.ceil((end - Date.now()) / 1000);
  clock.textContent = left > 0 ? `交换相邻的两颗，还剩 ${left} 秒` : '时间到';
  // A fall begun in time may finish and score. Setting end to 0 afterwards makes later ticks
  // return early, so the game ends once.
  if (left > 0 || busy) return;
  end = 0;
  game.over('时间到');
}, 200);
