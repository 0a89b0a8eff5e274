/*
 * Runs a sudoku on flat lists of 81 read row by row: solution, given with 0 where a number is
 * hidden, and filled with what is on show. A click chooses a square, and buttons and keys both go
 * through write, which compares the number with solution. The game ends when filled equals it.
 */
import { el } from '../kit.js';
import { random, shuffled, table } from './table.js';

const OPEN = 42;
const grid = el('div', { class: 'grid', style: 'grid-template-columns: repeat(9, 1fr); gap: 2px' });
const keys = el('div', { class: 'keys' });
let solution;
let given;
let filled;
let chosen;
let mistakes;

/** A solved square, mixed by changes that keep it solved. */
function solve() {
  const numbers = shuffled([1, 2, 3, 4, 5, 6, 7, 8, 9]);
  // Bands of three lines change places, and so do lines within a band, but none leaves its band,
  // so the boxes stay complete.
  const lines = () => shuffled([0, 1, 2]).flatMap((band) => shuffled([0, 1, 2]).map((each) => band * 3 + each));
  const rows = lines();
  const columns = lines();
  // Before mixing, rows 0, 1 and 2 start at 0, 3 and 6 and row 3 at 1, so no row, column or box
  // repeats a number.
  return rows.flatMap((row) => columns.map((column) => numbers[(row * 3 + Math.floor(row / 3) + column) % 9]));
}

const game = table({
  field: grid,
  footer: keys,
  start() {
    solution = solve();
    const hidden = new Set();
    // A place drawn twice counts once, so exactly 42 are hidden.
    while (hidden.size < OPEN) hidden.add(random(81));
    given = solution.map((each, at) => (hidden.has(at) ? 0 : each));
    filled = [...given];
    chosen = given.indexOf(0);
    mistakes = 0;
    paint();
  },
});

function write(number) {
  // A right number is locked like a given one, so each square pays its points once.
  if (given[chosen] !== 0 || filled[chosen] === solution[chosen]) return;
  filled[chosen] = number;
  if (number === solution[chosen]) game.add(10);
  else if (number !== 0) mistakes += 1;
  paint();
  if (filled.every((each, at) => each === solution[at])) game.over(mistakes === 0 ? '一次都没错' : '解开了');
}

const near = (a, b) => {
  // Place 40 is in box 1 * 3 + 1 = 4, the middle one.
  const box = (at) => Math.floor(at / 27) * 3 + Math.floor((at % 9) / 3);
  return a % 9 === b % 9 || Math.floor(a / 9) === Math.floor(b / 9) || box(a) === box(b);
};

function paint() {
  grid.replaceChildren(
    ...filled.map((number, at) => {
      const isDark = (Math.floor(at / 27) + Math.floor((at % 9) / 3)) % 2;
      const ground = at === chosen ? '#8a6bf2' : near(at, chosen) ? '#454a8a' : isDark ? '#2c3060' : '#363b73';
      const colour = given[at] ? '#fff' : number === solution[at] ? '#8ff0c8' : '#ff8f85';
      return el(
        'button',
        {
          style: `background: ${ground}; color: ${colour}; border-radius: 4px; font-size: 18px`,
          'aria-label': `${Math.floor(at / 9) + 1} 行 ${(at % 9) + 1} 列`,
          onclick: () => {
            chosen = at;
            paint();
          },
        },
        number ? String(number) : '',
      );
    }),
  );
}

keys.append(
  ...[1, 2, 3, 4, 5, 6, 7, 8, 9].map((each) => el('button', { onclick: () => write(each) }, String(each))),
  el('button', { onclick: () => write(0), 'aria-label': '擦除' }, '擦除'),
);
// Listening on the window makes the keys work wherever the focus is.
addEventListener('keydown', ({ key }) => {
  if (/^[1-9]$/.test(key)) write(Number(key));
});
