/*
 * Builds two vector animations out of shapes and values that change from frame to frame, using the
 * helpers of lottie.mjs. Both functions put together a list of layers in which an earlier one lies
 * over a later one, so the order of the list is part of the picture. wave supplies the moving sea
 * of the second, once as a line and once as an area. The export holds the functions themselves
 * under their asset paths, so nothing is drawn until one is called.
 */
import { boat, brand } from './drawings.mjs';
import { animation, ellipse, fill, group, layer, line, moving, outline, part, path, still } from './lottie.mjs';

/** A wave that runs to the left and dies away at both ends, as outlines over time. */
function wave({ width, middle, height, length, frames, down }) {
  const steps = 12;
  const points = 12;
  const at = (x, phase) => {
    const share = x / width;
    // Zero at both ends and capped at full height in between: sin(π·share)·1.6 reaches 1 at about
    // 21 percent of the width and falls below it again at about 79.
    const strength = Math.min(1, Math.sin(Math.PI * share) * 1.6) * height;
    return middle + strength * Math.sin((2 * Math.PI * x) / length + phase);
  };
  const shape = (phase) => {
    const v = [];
    const i = [];
    const o = [];
    const third = width / points / 3;
    for (let n = 0; n <= points; n++) {
      const x = (n * width) / points;
      // The slope is measured across 0.02 around the point. Handles a third of the gap long, laid
      // along it, make the curve pass smoothly through the 13 points.
      const slope = (at(x + 0.01, phase) - at(x - 0.01, phase)) / 0.02;
      v.push([x, at(x, phase)]);
      i.push([-third, -third * slope]);
      o.push([third, third * slope]);
    }
    // Closes the wave into an area by way of two corners at the height down. The handles at both
    // ends are set to zero, or the sides would bulge.
    if (down !== undefined) {
      v.push([width, down], [0, down]);
      i[0] = [0, 0];
      o[points] = [0, 0];
      i.push([0, 0], [0, 0]);
      o.push([0, 0], [0, 0]);
    }
    const small = (list) => list.map((pair) => pair.map((value) => Math.round(value * 10) / 10));
    return { v: small(v), i: small(i), o: small(o), c: down !== undefined };
  };
  // The phase makes one full turn, so the 13th outline equals the first and the loop has no jump.
  // With 180 frames there is one every 15.
  const over = Array.from({ length: steps + 1 }, (_, n) => [(n * frames) / steps, shape((2 * Math.PI * n) / steps)]);
  return moving(over, 'linear');
}

const boatShapes = ({ sail, jib, hull, jibOpacity }) => [
  group([path(outline(boat.sail)), fill(sail)]),
  group([path(outline(boat.jib)), fill(jib, jibOpacity)]),
  group([path(outline(boat.hull)), fill(hull)]),
];

/** Once: a green disc springs up, the tick is written, sparks fly. */
function success() {
  const frames = 90;
  const middle = [100, 100];
  const colors = [brand, '#FDBE1B', '#19C09A', '#FF8281', '#6DB8FF'];
  const sparks = Array.from({ length: 10 }, (_, n) => {
    // The half step puts the sparks at 18°, 54°, 90° and so on. Odd ones are smaller and fly
    // farther, to 88 from the centre, which is still inside the 200 wide picture.
    const angle = (2 * Math.PI * (n + 0.5)) / 10;
    const far = n % 2 ? 88 : 76;
    const to = (reach) => [100 + reach * Math.cos(angle), 100 + reach * Math.sin(angle)];
    return layer([group([ellipse(0, 0, n % 2 ? 7 : 10), fill(colors[n % colors.length])])], {
      from: 16,
      position: moving(
        [
          [16, to(40)],
          [56, to(far)],
        ],
        'out',
      ),
      scale: moving([
        [16, [100, 100]],
        [40, [100, 100]],
        [66, [0, 0]],
      ]),
    });
  });
  // The tick comes first to lie over the discs. It is written from frame 18 to 40, while the green
  // disc is full at 26 and the pale one follows at 36.
  return animation({ width: 200, height: 200, frames }, [
    layer(
      [
        group([
          path(outline('M78 101.5l15.5 15.5l29.5 -31')),
          line('#FFFFFF', 9),
          part(
            still(0),
            moving(
              [
                [18, 0],
                [40, 100],
              ],
              'out',
            ),
          ),
        ]),
      ],
      { from: 18 },
    ),
    layer([group([ellipse(0, 0, 96), fill('#19B08E')])], {
      position: middle,
      scale: moving(
        [
          [0, [0, 0]],
          [26, [100, 100]],
        ],
        'back',
      ),
    }),
    layer([group([ellipse(0, 0, 124), fill('#19B08E', 16)])], {
      position: middle,
      scale: moving(
        [
          [6, [0, 0]],
          [36, [100, 100]],
        ],
        'back',
      ),
    }),
    ...sparks,
  ]);
}

/** The boat sails before a moon, an arrow points up: a new version is there. */
function update() {
  const frames = 180;
  const half = frames / 2;
  const sea = { width: 92, middle: 0, height: 3, length: 30.7, frames };
  const star = 'M0 -6c.8 4 2 5.2 6 6c-4 .8 -5.2 2 -6 6c-.8 -4 -2 -5.2 -6 -6c4 -.8 5.2 -2 6 -6z';
  // Place, size, colour and first frame. A star lives for 120 frames, so the one that starts at 60
  // ends exactly with the 180.
  const stars = [
    [30, 34, 110, '#FDBE1B', 0],
    [44, 74, 70, brand, 60],
    [148, 76, 90, '#FDBE1B', 40],
  ].map(([x, y, size, color, start]) =>
    layer([group([path(outline(star)), fill(color)])], {
      position: [x, y],
      scale: moving([
        [start, [0, 0]],
        [start + 30, [size, size]],
        [start + 90, [size, size]],
        [start + 120, [0, 0]],
      ]),
    }),
  );
  // Two swings of 2 in 180 frames. The times used below lie near the turning points, so the arrow
  // goes from 28 to about 30, 26, 30, 26 and back to 28.
  const lift = (time) => Math.sin((2 * Math.PI * time) / half) * 2;
  return animation({ width: 180, height: 120, frames }, [
    layer([group([path(outline('M0 6l0 -12')), path(outline('M-5 -1l5 -5l5 5')), line('#FFFFFF', 2.8)])], {
      position: moving([0, 22, 67, 112, 157, frames].map((time) => [time, [128, 28 + lift(time)]])),
    }),
    layer([group([ellipse(0, 0, 28), fill(brand)])], { position: [128, 28] }),
    layer([group([path(wave(sea)), line(brand, 3)])], { position: [44, 88] }),
    layer([group([path(wave({ ...sea, down: -90 })), fill('#000000')])], { position: [44, 88], behind: true }),
    layer(boatShapes({ sail: brand, jib: brand, hull: '#D32F2F', jibOpacity: 48 }), {
      anchor: [18, 24],
      position: moving([
        [0, [88, 81]],
        [half, [88, 83]],
        [frames, [88, 81]],
      ]),
      turn: moving([
        [0, -5],
        [half, 5],
        [frames, -5],
      ]),
      scale: [235, 235],
      shownIn: true,
    }),
    layer([group([ellipse(0, 0, 100), fill(brand, 12)])], { position: [90, 60] }),
    ...stars,
  ]);
}

export const animations = {
  'asset/uploadsuccess.json': success,
  'asset/update.json': update,
};
