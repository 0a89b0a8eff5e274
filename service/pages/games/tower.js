/*
 * A stacking game on a canvas: a floor slides across, and a tap cuts it to the part lying above
 * the floor below. The steps callback moves and paints while `running` holds; the steer handler
 * drops the floor, counts it and asks next for another.
 */
import { canvas, onSteer, steps, table } from './table.js';

const WIDTH = 320;
const HEIGHT = 440;
const TALL = 26;

const { element, draw } = canvas(WIDTH, HEIGHT);
let floors;
let moving;
let speed;
let running = false;
let sunk = 0;
/** The first touch starts the crane, which nobody has seen move yet. */
let hasBegun = false;

const game = table({
  field: element,
  unit: '层数',
  hint: '看准了点一下，或按空格',
  start() {
    floors = [{ x: 90, width: 140 }];
    sunk = 0;
    running = true;
    next();
    paint();
  },
});

function next() {
  const { width } = floors.at(-1);
  // Speed grows with height and the side alternates: one floor gives +2.08 from the left, two give
  // -2.16 from the right, and from 38 floors on the size stays at 5.
  speed = Math.min(5, 2 + floors.length * 0.08) * (floors.length % 2 ? 1 : -1);
  moving = { x: speed > 0 ? -width : WIDTH, width };
}

onSteer((to) => {
  if (!running || to !== 'tap') return;
  if (!hasBegun) {
    hasBegun = true;
    return;
  }
  const below = floors.at(-1);
  // The overlap: 90 to 230 under 110 to 250 leaves x 110 and width 120. Zero or less means a miss.
  const left = Math.max(below.x, moving.x);
  const width = Math.min(below.x + below.width, moving.x + moving.width) - left;
  if (width <= 0) {
    running = false;
    game.over('塔倒了');
    return;
  }
  // Nearly exact counts as exact, so that a steady hand keeps its width.
  floors.push(below.width - width < 4 ? { ...below } : { x: left, width });
  game.add(1);
  next();
});

steps(
  () => 14,
  () => {
    if (!running) return;
    moving.x += speed;
    if ((speed > 0 && moving.x > WIDTH - moving.width / 2) || (speed < 0 && moving.x < -moving.width / 2)) speed *= -1;
    // Above nine floors the view follows, closing 12% of the remaining distance per step.
    sunk += (Math.max(0, floors.length - 9) * TALL - sunk) * 0.12;
    paint();
  },
);

function paint() {
  const sky = draw.createLinearGradient(0, 0, 0, HEIGHT);
  sky.addColorStop(0, '#3b2f73');
  sky.addColorStop(1, '#f08a6b');
  draw.fillStyle = sky;
  draw.fillRect(0, 0, WIDTH, HEIGHT);
  const brick = ({ x, width }, at) => {
    const y = HEIGHT - (at + 1) * TALL + sunk;
    draw.fillStyle = `hsl(${(at * 11 + 10) % 360} 78% 64%)`;
    draw.fillRect(x, y, width, TALL - 1);
    draw.fillStyle = 'rgb(255 255 255 / 0.25)';
    draw.fillRect(x, y, width, 5);
  };
  floors.forEach(brick);
  brick(moving, floors.length);
}
