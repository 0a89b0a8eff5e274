// The little of the lottie format that our animations use.

export const hex = (text) => [1, 3, 5].map((i) => round(Number.parseInt(text.slice(i, i + 2), 16) / 255));
const round = (value) => Math.round(value * 1000) / 1000;
const rounded = (value) => (Array.isArray(value) ? value.map(rounded) : round(value));

/** A value that stands still. */
export const still = (value) => ({ a: 0, k: rounded(value) });

const curves = {
  linear: [0, 0, 1, 1],
  both: [0.45, 0, 0.55, 1],
  out: [0.22, 1, 0.36, 1],
  back: [0.34, 1.56, 0.64, 1],
};

/** A value that moves: frames are `[time, value]`, the curve leads from each to the next. */
export function moving(frames, curve = 'both') {
  const [ox, oy, ix, iy] = curves[curve];
  const k = frames.map(([t, value], at) => {
    const s = value?.v ? [value] : [rounded(value)].flat();
    return at === frames.length - 1 ? { t, s } : { t, s, o: { x: [ox], y: [oy] }, i: { x: [ix], y: [iy] } };
  });
  return { a: 1, k };
}

/** One closed or open outline from the text of an SVG path; knows M, c, l and z. */
export function outline(text) {
  const v = [];
  const i = [];
  const o = [];
  let closed = false;
  for (const [, command, rest] of text.matchAll(/([Mclz])([^Mclz]*)/g)) {
    const n = (rest.match(/-?(\d*\.\d+|\d+)/g) ?? []).map(Number);
    const add = (x, y, inX = 0, inY = 0) => {
      v.push([x, y]);
      i.push([inX, inY]);
      o.push([0, 0]);
    };
    if (command === 'M') add(n[0], n[1]);
    if (command === 'l') for (let at = 0; at < n.length; at += 2) add(v.at(-1)[0] + n[at], v.at(-1)[1] + n[at + 1]);
    if (command === 'c')
      for (let at = 0; at < n.length; at += 6) {
        const [x1, y1, x2, y2, x, y] = n.slice(at, at + 6);
        o[o.length - 1] = [x1, y1];
        add(v.at(-1)[0] + x, v.at(-1)[1] + y, x2 - x, y2 - y);
      }
    closed ||= command === 'z';
  }
  const [first, last] = [v[0], v.at(-1)];
  if (closed && Math.hypot(first[0] - last[0], first[1] - last[1]) < 0.01) {
    i[0] = i.pop();
    v.pop();
    o.pop();
  }
  return { v: rounded(v), i: rounded(i), o: rounded(o), c: closed };
}

export const path = (shape) => ({ ty: 'sh', ks: shape.a === undefined ? { a: 0, k: shape } : shape });
export const ellipse = (x, y, size) => ({ ty: 'el', p: still([x, y]), s: still([size, size]) });
export const fill = (color, opacity = 100) => ({ ty: 'fl', c: still([...hex(color), 1]), o: still(opacity), r: 1 });
export const line = (color, width, opacity = 100) => ({
  ty: 'st',
  c: still([...hex(color), 1]),
  o: still(opacity),
  w: still(width),
  lc: 2,
  lj: 2,
});
/** Shows only the part of the lines before it that lies between two shares of their length. */
export const part = (from, to) => ({ ty: 'tm', s: from, e: to, o: still(0), m: 1 });

const transform = ({ position = [0, 0], anchor = [0, 0], scale = [100, 100], turn = 0, opacity = 100 }) => {
  const as = (value) => (value.a === undefined ? still(value) : value);
  return { o: as(opacity), r: as(turn), p: as(position), a: as(anchor), s: as(scale) };
};
export const group = (items, place = {}) => ({ ty: 'gr', it: [...items, { ty: 'tr', ...transform(place) }] });

/** `behind`: this layer is not seen, the next one shows only where this one is. */
export const layer = (shapes, { from = 0, to, behind, shownIn, ...place } = {}) => ({
  ty: 4,
  ks: transform(place),
  shapes,
  ip: from,
  op: to,
  ...(behind ? { td: 1 } : {}),
  ...(shownIn ? { tt: 1 } : {}),
});

/** The first layer lies on top. */
export const animation = ({ width, height, frames, rate = 60 }, layers) =>
  `${JSON.stringify({
    v: '5.7.0',
    fr: rate,
    ip: 0,
    op: frames,
    w: width,
    h: height,
    ddd: 0,
    assets: [],
    layers: layers.map((one, at) => ({
      ...one,
      ind: at + 1,
      st: 0,
      op: one.op ?? frames,
      sr: 1,
      ddd: 0,
      bm: 0,
      ao: 0,
    })),
  })}\n`;
