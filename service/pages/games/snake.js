/*
 * Runs a snake game on a 15 by 15 board. Steering only queues turns; each timed step takes one,
 * moves the head on and drops the tail, unless the fruit was eaten. snake holds [x, y] pairs with
 * the head first.
 */
import { canvas, onSteer, random, steps, table } from './table.js';

const SIZE = 15;
const CELL = 24;
const WAYS = { up: [0, -1], down: [0, 1], left: [-1, 0], right: [1, 0] };

const { element, draw } = canvas(SIZE * CELL, SIZE * CELL);
let snake;
let way;
let turns;
let fruit;
let running = false;

const same = (a, b) => a[0] === b[0] && a[1] === b[1];

function plant() {
  do fruit = [random(SIZE), random(SIZE)];
  while (snake.some((each) => same(each, fruit)));
}

const game = table({
  field: element,
  hint: '滑动或按方向键转向',
  start() {
    snake = [
      [7, 7],
      [6, 7],
      [5, 7],
    ];
    way = WAYS.right;
    turns = [];
    running = true;
    plant();
    paint();
  },
});

onSteer((to) => {
  // Up to three turns wait, so quick presses each get a step of their own.
  if (WAYS[to] && turns.length < 3) turns.push(WAYS[to]);
});

steps(
  () => Math.max(80, 190 - snake.length * 3),
  () => {
    if (!running) return;
    const next = turns.shift();
    // Going right, left gives -1 + 1 = 0 and is refused, while up gives 0 + 1 and is taken.
    if (next && next[0] + way[0] !== 0) way = next;
    const head = [snake[0][0] + way[0], snake[0][1] + way[1]];
    const isOut = head.some((each) => each < 0 || each >= SIZE);
    // The tail is left out because it moves away in this same step.
    if (isOut || snake.slice(0, -1).some((each) => same(each, head))) {
      running = false;
      game.over(isOut ? '撞到墙了' : '咬到自己了');
      return;
    }
    snake.unshift(head);
    if (same(head, fruit)) {
      game.add(10);
      // Only after the head is added, so that the new fruit can't land under it.
      plant();
    } else snake.pop();
    paint();
  },
);

function dot([x, y], size, colour) {
  draw.fillStyle = colour;
  draw.beginPath();
  draw.roundRect(x * CELL + (CELL - size) / 2, y * CELL + (CELL - size) / 2, size, size, size / 3);
  draw.fill();
}

function paint() {
  for (let x = 0; x < SIZE; x++) {
    for (let y = 0; y < SIZE; y++) {
      draw.fillStyle = (x + y) % 2 ? '#2f7d5b' : '#338863';
      draw.fillRect(x * CELL, y * CELL, CELL, CELL);
    }
  }
  dot(fruit, 18, '#ff6b5e');
  for (const [at, each] of snake.entries()) dot(each, at === 0 ? 23 : 20, at === 0 ? '#f6e05e' : '#c6e377');
  const [x, y] = snake[0];
  draw.fillStyle = '#1d3b2d';
  for (const side of [-4, 4]) {
    // Both eyes sit 4 ahead of the middle, one to each side of the way it goes.
    const [ex, ey] = way[0] ? [way[0] * 4, side] : [side, way[1] * 4];
    draw.beginPath();
    draw.arc((x + 0.5) * CELL + ex, (y + 0.5) * CELL + ey, 2, 0, 7);
    draw.fill();
  }
}
