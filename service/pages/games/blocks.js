/*
 * Runs a game of falling blocks on a canvas. Steering and the timed step both move the piece
 * through tryMove, which takes only places that fit. Once a step can't move it down, the piece
 * becomes part of the wall, full rows go and next brings another, until a new one has no room.
 * wall, piece and running are shared by all of these and set afresh by start.
 */
import { canvas, onSteer, random, steps, table } from './table.js';

const WIDTH = 10;
const HEIGHT = 18;
const CELL = 24;
const SHAPES = ['1111', '11/11', '010/111', '011/110', '110/011', '100/111', '001/111'];
const COLOURS = ['#4fd1ff', '#ffd25e', '#c58bff', '#6be39a', '#ff7f7f', '#6f9bff', '#ffab5e'];

const { element, draw } = canvas(WIDTH * CELL, HEIGHT * CELL);
let wall;
let piece;
let lines;
let fast = false;
let running = false;

const cells = ({ shape, x, y }) =>
  shape.flatMap((row, dy) => row.flatMap((each, dx) => (each ? [[x + dx, y + dy]] : [])));
const fits = (given) => cells(given).every(([x, y]) => x >= 0 && x < WIDTH && y < HEIGHT && !wall[y]?.[x]);

const game = table({
  field: element,
  hint: '左右滑动移动，点一下旋转，向下滑快落',
  start() {
    wall = Array.from({ length: HEIGHT }, () => Array(WIDTH).fill(0));
    lines = 0;
    running = true;
    next();
    paint();
  },
});

function next() {
  const kind = random(SHAPES.length);
  const shape = SHAPES[kind].split('/').map((row) => [...row].map(Number));
  // The wall uses 0 for free, so colours count from 1 and paint takes the 1 off again. A shape
  // three wide starts at column floor((10 - 3) / 2) = 3.
  piece = { shape, colour: kind + 1, x: Math.floor((WIDTH - shape[0].length) / 2), y: 0 };
  fast = false;
  if (fits(piece)) return;
  running = false;
  game.over('堆到顶了');
}

function tryMove(change) {
  const moved = { ...piece, ...change };
  if (!fits(moved)) return false;
  piece = moved;
  paint();
  return true;
}

onSteer((to) => {
  if (!running) return;
  if (to === 'left') tryMove({ x: piece.x - 1 });
  if (to === 'right') tryMove({ x: piece.x + 1 });
  if (to === 'down') fast = true;
  if (to !== 'tap' && to !== 'up') return;
  // A clockwise turn: each column, read from the bottom up, becomes a row, so 100/111 turns into
  // 11/10/10.
  const shape = piece.shape[0].map((_, column) => piece.shape.map((row) => row[column]).reverse());
  // Beside a wall a turn may need a step aside.
  for (const aside of [0, -1, 1, -2]) if (tryMove({ shape, x: piece.x + aside })) return;
});

steps(
  () => (fast ? 24 : Math.max(120, 560 - lines * 14)),
  () => {
    // tryMove does the moving here; the code below runs only when the piece has landed.
    if (!running || tryMove({ y: piece.y + 1 })) return;
    for (const [x, y] of cells(piece)) wall[y][x] = piece.colour;
    const kept = wall.filter((row) => row.some((each) => !each));
    const cleared = HEIGHT - kept.length;
    wall = [...Array.from({ length: cleared }, () => Array(WIDTH).fill(0)), ...kept];
    lines += cleared;
    // No shape is taller than four squares, so cleared stays within this list.
    if (cleared) game.add([0, 100, 300, 500, 800][cleared]);
    next();
    paint();
  },
);

function paint() {
  draw.fillStyle = '#0d1030';
  draw.fillRect(0, 0, WIDTH * CELL, HEIGHT * CELL);
  const block = (x, y, colour, isGhost) => {
    draw.globalAlpha = isGhost ? 0.22 : 1;
    draw.fillStyle = COLOURS[colour - 1];
    draw.beginPath();
    draw.roundRect(x * CELL + 1, y * CELL + 1, CELL - 2, CELL - 2, 5);
    draw.fill();
    draw.globalAlpha = 1;
  };
  wall.forEach((row, y) => {
    row.forEach((each, x) => {
      if (each) block(x, y, each);
    });
  });
  // The ghost shows where the piece would land. It is drawn first so that the piece covers it
  // where they overlap.
  let ghost = piece;
  while (fits({ ...ghost, y: ghost.y + 1 })) ghost = { ...ghost, y: ghost.y + 1 };
  for (const [x, y] of cells(ghost)) block(x, y, piece.colour, true);
  for (const [x, y] of cells(piece)) block(x, y, piece.colour);
}
