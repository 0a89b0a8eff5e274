// What no icon set has: the mark, the bottom bar. All but the mark lie on a grid of 24.

export const brand = '#F04142';

/** The boat of the mark on a grid of 36: main sail, jib, hull. */
export const boat = {
  sail: 'M17.6 4.2c5.2 3.5 9.3 9.4 10.2 15.9-3.5-.9-6.9-1.1-10.2-.7z',
  jib: 'M15.3 9.4c-2.5 3.2-5.1 7.2-6.6 11.1 2.3-.7 4.5-1 6.6-1z',
  hull: 'M7.4 23c3.6-1.5 6.9-1.1 10.6-.1 3.9 1 7.2 1.2 10.7-.3-1.3 3.9-5 5.6-10.6 5.6-5.7 0-9.3-1.6-10.7-5.2z',
};

/**
 * The arguments are any SVG paint, a colour or a reference such as url(#a). The boat reaches from
 * about 4.2 to 28.2 in height, so its middle is 16.2; the tiles below shift it down by 2 to bring
 * it near 18, the middle of 36.
 */
export const boatIn = (sail, jib, hull) =>
  `<path d="${boat.sail}" fill="${sail}"/><path d="${boat.jib}" fill="${jib}"/><path d="${boat.hull}" fill="${hull}"/>`;

/**
 * The id must match the url(#…) that the fills use. The gradient is measured on the box of each
 * shape that it fills: on the red tile it runs once across the whole tile, while in the mark the
 * sail and the hull each get the full run.
 */
const red = (id) =>
  `<defs><linearGradient id="${id}" x1="0" y1="0" x2="1" y2="1"><stop stop-color="${brand}"/><stop offset="1" stop-color="#D32F2F"/></linearGradient></defs>`;

/** Red boat on a white tile: lies on red and on pictures. */
export const mark = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 36 36">${red('a')}<rect width="36" height="36" rx="11" fill="#fff"/><g transform="translate(0 2)">${boatIn('url(#a)', '#F58B85', 'url(#a)')}</g></svg>\n`;

/** White boat on a red tile: stands on its own among other icons. */
export const appIcon = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 36 36">${red('a')}<rect width="36" height="36" rx="9" fill="url(#a)"/><g transform="translate(0 2)">${boatIn('#fff', '#FFC9C4', '#fff')}</g></svg>\n`;

/**
 * With evenodd an outline inside another becomes a hole, which is how the play triangle stays
 * clear in the filled `home` and `iv`. The stroke is switched off because the svg around it sets
 * one, which would fatten the shape and narrow the hole.
 */
const solid = (d) => `<path d="${d}" fill="currentColor" fill-rule="evenodd" stroke="none"/>`;

// The bottom bar. `on` is filled; what is drawn in `cut` is taken out of it again.
const filled = (shape, cut) =>
  `<mask id="m" maskUnits="userSpaceOnUse" x="-1" y="-1" width="26" height="26"><rect x="-1" y="-1" width="26" height="26" fill="#fff" stroke="none"/><g stroke="#000">${cut}</g></mask><g fill="currentColor" mask="url(#m)">${shape}</g>`;
/**
 * Carries no fill or stroke of its own, and must not: in `off` it inherits an outline without
 * filling, in `filled` the group around it fills it with the current colour.
 */
const pad =
  '<path d="M17 5.6H7a4.2 4.2 0 0 0-4.2 3.7L2 15.8a2.9 2.9 0 0 0 5 2.2l1.5-1.8h7L17 18a2.9 2.9 0 0 0 5-2.2l-.8-6.5A4.2 4.2 0 0 0 17 5.6z"/>';
/**
 * The same strokes are drawn in colour when `off` and turn black inside the mask when `on`, which
 * cuts them out of the pad. The lines of length .01 show as round dots, thanks to the round line
 * caps set on the svg.
 */
const padKeys = '<path d="M8.4 9v3.6M6.6 10.8h3.6M14.9 12.3h.01M17.2 9.7h.01"/>';
/**
 * The body and the tilted bar above it, which meet at (3.4, 9.4). In `on` both are filled and
 * would run together, so a cut from (1, 10.1) to (22.4, 4.4) follows the lower edge of the bar and
 * parts them.
 */
const clapper =
  '<path d="M3.4 9.4h17.2v7.4a3.6 3.6 0 0 1-3.6 3.6H7a3.6 3.6 0 0 1-3.6-3.6z"/><path d="M3.4 9.4 2.9 7.5a1.9 1.9 0 0 1 1.3-2.3l13-3.5a1.9 1.9 0 0 1 2.3 1.3l.5 1.9z"/>';
/**
 * Path data rather than an element, since it is used in two ways: as a solid shape in `off`, and
 * in `on` as a cut, where it needs its own black fill because the mask inherits none.
 */
const spark = 'M12 11.8c.4 2 1.1 2.7 3.1 3.1-2 .4-2.7 1.1-3.1 3.1-.4-2-1.1-2.7-3.1-3.1 2-.4 2.7-1.1 3.1-3.1z';

/**
 * The keys become part of file names in pictures.mjs, so a new key yields three new pictures and a
 * renamed one moves them. Each value is only the inside of an svg: colour, stroke width and round
 * caps come from `tab` there, unless a shape sets its own, as the thicker arcs of `live.on` do.
 */
export const tabs = {
  home: {
    off: '<rect x="2.6" y="4.6" width="18.8" height="13" rx="3.6"/><path d="M8.6 20.6h6.8"/><path d="M10.4 8.7v4.8l4.1-2.4z" fill="currentColor"/>',
    on: `${solid('M6.2 3.8h11.6a4.4 4.4 0 0 1 4.4 4.4V14a4.4 4.4 0 0 1-4.4 4.4H6.2A4.4 4.4 0 0 1 1.8 14V8.2a4.4 4.4 0 0 1 4.4-4.4zM10 7.6c-.5 0-.8.4-.8.8v5.4c0 .6.7 1 1.2.7l4.6-2.7c.5-.3.5-1.1 0-1.4l-4.6-2.7a.8.8 0 0 0-.4-.1z')}<path d="M8.6 20.7h6.8" stroke-width="1.9"/>`,
  },
  drama: {
    off: `${clapper}<path d="m8.2 4.2 2.7 3.1M13.6 2.7l2.7 3.1"/>${solid(spark)}`,
    on: filled(
      clapper,
      `<path d="M1 10.1 22.4 4.4" stroke-width="1.3"/><path d="m8 3.6 2.6 3.4M13.5 2.1l2.6 3.4" stroke-width="1.6"/><path d="${spark}" fill="#000" stroke-width=".5"/>`,
    ),
  },
  iv: {
    off: '<rect x="5.6" y="2.6" width="12.8" height="18.8" rx="3.6"/><path d="M10.4 9.3v5.4l4.5-2.7z" fill="currentColor"/>',
    on: solid(
      'M9.2 1.8h5.6a4.4 4.4 0 0 1 4.4 4.4v11.6a4.4 4.4 0 0 1-4.4 4.4H9.2a4.4 4.4 0 0 1-4.4-4.4V6.2a4.4 4.4 0 0 1 4.4-4.4zM10.2 8.2c-.5 0-.8.4-.8.8v6c0 .6.7 1 1.2.7l5-3c.5-.3.5-1.1 0-1.4l-5-3a.8.8 0 0 0-.4-.1z',
    ),
  },
  live: {
    off: '<circle cx="12" cy="12" r="2.6"/><path d="M7.3 16.7a6.7 6.7 0 0 1 0-9.4M16.7 7.3a6.7 6.7 0 0 1 0 9.4M4.3 19.7a10.9 10.9 0 0 1 0-15.4M19.7 4.3a10.9 10.9 0 0 1 0 15.4"/>',
    on: '<circle cx="12" cy="12" r="2.9" fill="currentColor"/><path d="M7.3 16.7a6.7 6.7 0 0 1 0-9.4M16.7 7.3a6.7 6.7 0 0 1 0 9.4M4.3 19.7a10.9 10.9 0 0 1 0-15.4M19.7 4.3a10.9 10.9 0 0 1 0 15.4" stroke-width="2.4"/>',
  },
  game: { off: pad + padKeys, on: filled(pad, padKeys) },
  commu: {
    off: '<path d="M12 3.2c5.2 0 9.3 3.6 9.3 8.2s-4.1 8.2-9.3 8.2c-1 0-2-.1-2.9-.4l-4 1.9.6-3.9c-1.9-1.5-3-3.5-3-5.8 0-4.6 4.1-8.2 9.3-8.2z"/><path d="M8.6 12.2c1.9 2.2 4.9 2.2 6.8 0"/>',
    on: solid(
      'M12 2.4c5.6 0 10.1 4 10.1 9s-4.5 9-10.1 9c-1 0-1.9-.1-2.8-.4l-4 1.9a.8.8 0 0 1-1.1-.9l.5-3.3c-1.8-1.6-2.7-3.8-2.7-6.3 0-5 4.5-9 10.1-9zM16 11.6a.85.85 0 0 0-1.2.1c-1.5 1.8-4.1 1.8-5.6 0a.85.85 0 0 0-1.3 1.1c2.2 2.5 6 2.5 8.2 0a.85.85 0 0 0-.1-1.2z',
    ),
  },
  my: {
    off: '<circle cx="12" cy="7.8" r="4.4"/><path d="M3.8 20.6c.6-4 4-6 8.2-6s7.6 2 8.2 6"/>',
    on: solid(
      'M12 2.6a5 5 0 1 1 0 10 5 5 0 0 1 0-10zM12 13.8c-4.9 0-8.6 2.3-9.2 6.4-.1.9.5 1.6 1.4 1.6h15.6c.9 0 1.5-.7 1.4-1.6-.6-4.1-4.3-6.4-9.2-6.4z',
    ),
  },
};
