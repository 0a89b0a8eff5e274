/*
 * Plays five in a row on a 13 by 13 board against an opponent that looks one move ahead. A click
 * puts the player's stone, and unless that ends the round, answer picks the reply a moment later.
 * put serves both sides: it draws, checks for the end and keeps the count of wins in a row, which
 * outlasts the round.
 */
import { canvas, table } from './table.js';

const SIZE = 13;
const CELL = 26;
const LINES = [
  [1, 0],
  [0, 1],
  [1, 1],
  [1, -1],
];
const YOU = 1;
const IT = 2;

const { element, draw, at } = canvas(SIZE * CELL, SIZE * CELL);
let board;
let last;
let running = false;
let wins = 0;

const game = table({
  field: element,
  unit: '连胜',
  hint: '你执黑，先连成五子就赢',
  start() {
    // The table sets the points to 0 just before start, so the streak is put back here.
    game.score(wins);
    board = Array.from({ length: SIZE }, () => Array(SIZE).fill(0));
    last = undefined;
    running = true;
    paint();
  },
});

/** How long the line through a place would be, and how many of its ends are open. */
function line(x, y, [dx, dy], who) {
  // The place itself counts as taken by who, which lets answer ask about free places.
  let length = 1;
  let ends = 0;
  for (const way of [1, -1]) {
    let step = way;
    // Beyond the edge this reads undefined, which is neither a stone nor 0, so the edge counts as
    // a closed end.
    while (board[y + dy * step]?.[x + dx * step] === who) {
      length += 1;
      step += way;
    }
    if (board[y + dy * step]?.[x + dx * step] === 0) ends += 1;
  }
  return { length, ends };
}

const isWon = (x, y, who) => LINES.some((each) => line(x, y, each, who).length >= 5);

const worth = (x, y, who) =>
  LINES.reduce((sum, each) => {
    const { length, ends } = line(x, y, each, who);
    // Three with both ends open are worth 10 ** 3 * 2 = 2000, four with one open end 10000. A
    // shorter line closed at both ends can't become five and is worth nothing.
    return sum + (length >= 5 ? 100_000 : ends === 0 ? 0 : 10 ** length * ends);
  }, 0);

function answer() {
  let best = { score: -1 };
  for (let y = 0; y < SIZE; y++) {
    for (let x = 0; x < SIZE; x++) {
      if (board[y][x]) continue;
      // Its own lines weigh a little more, so making five (110000) beats stopping the player's
      // five (100000). The random part varies equal moves, and the distance draws play to the
      // middle.
      const score = worth(x, y, IT) * 1.1 + worth(x, y, YOU) + Math.random() - Math.hypot(x - 6, y - 6);
      if (score > best.score) best = { score, x, y };
    }
  }
  return best;
}

function put(x, y, who) {
  board[y][x] = who;
  last = { x, y };
  paint();
  const isFull = board.every((row) => row.every(Boolean));
  if (!isWon(x, y, who) && !isFull) return false;
  running = false;
  wins = isFull ? wins : who === YOU ? wins + 1 : 0;
  // After a loss the points stay, so the closing panel shows the streak that ended.
  if (who === YOU) game.score(wins);
  game.over(isFull ? '平局' : who === YOU ? '你赢了' : '这局它赢了');
  return true;
}

element.onclick = (event) => {
  const place = at(event);
  const x = Math.floor(place.x / CELL);
  const y = Math.floor(place.y / CELL);
  if (!running || board[y]?.[x] !== 0 || put(x, y, YOU)) return;
  // Clicks are ignored until the reply. running must be true again before put, which may set it to
  // false for good.
  running = false;
  setTimeout(() => {
    running = true;
    const move = answer();
    put(move.x, move.y, IT);
  }, 260);
};

function paint() {
  const end = SIZE * CELL;
  draw.fillStyle = '#e9c58a';
  draw.fillRect(0, 0, end, end);
  draw.strokeStyle = 'rgb(90 56 20 / 0.6)';
  draw.lineWidth = 1;
  for (let each = 0; each < SIZE; each++) {
    const place = (each + 0.5) * CELL;
    draw.beginPath();
    draw.moveTo(CELL / 2, place);
    draw.lineTo(end - CELL / 2, place);
    draw.moveTo(place, CELL / 2);
    draw.lineTo(place, end - CELL / 2);
    draw.stroke();
  }
  board.forEach((row, y) => {
    row.forEach((who, x) => {
      if (!who) return;
      const [cx, cy] = [(x + 0.5) * CELL, (y + 0.5) * CELL];
      const shine = draw.createRadialGradient(cx - 4, cy - 4, 1, cx, cy, 11);
      shine.addColorStop(0, who === YOU ? '#6b6b6b' : '#fff');
      shine.addColorStop(1, who === YOU ? '#111' : '#d9d3c8');
      draw.fillStyle = shine;
      draw.beginPath();
      // An angle of 7 is more than a full turn, so the circle closes.
      draw.arc(cx, cy, 11, 0, 7);
      draw.fill();
      if (last.x !== x || last.y !== y) return;
      draw.fillStyle = '#f04142';
      draw.beginPath();
      draw.arc(cx, cy, 3, 0, 7);
      draw.fill();
    });
  });
}
