// Icons of one colour on a grid of 24. The client tints them, so only their shape counts.
import { filledPause, filledPlay, person, video } from './drawings.mjs';

/**
 * Set once on the svg and inherited by the shapes inside. Only the inner shapes are taken from
 * lucide, so its own stroke width does not count here.
 */
const stroke = 'fill="none" stroke="currentColor" stroke-width="1.8" stroke-linecap="round" stroke-linejoin="round"';
const icon = (inner) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="24" height="24" viewBox="0 0 24 24" ${stroke}>${inner}</svg>\n`;

/**
 * Reads the shapes straight from the installed package, by a path relative to this folder. A name
 * that the package lacks makes the promise reject when the icon is drawn, not when this module
 * loads.
 */
async function lucide(name) {
  const { __iconData } = await import(`../../node_modules/lucide-react/dist/esm/icons/${name}.mjs`);
  // Each entry is a tag with its attributes. `key` is meant for React and is no SVG attribute, so
  // it is taken out; the rest is written as it stands, without escaping.
  const parts = __iconData.node.map(([tag, { key, ...attributes }]) => {
    const text = Object.entries(attributes).map(([name, value]) => ` ${name}="${value}"`);
    return `<${tag}${text.join('')}/>`;
  });
  return icon(parts.join(''));
}

/**
 * Folder, then the client's file name, then lucide's name: `add` under `common` becomes
 * images/common/add.svg, drawn from `plus`. Equal file names in two folders may differ in shape:
 * `vip` is a gem in `common` and a crown in `my`.
 */
const fromLucide = {
  common: {
    add: 'plus',
    camera: 'camera',
    close: 'x',
    crown: 'crown',
    download: 'download',
    expand: 'chevron-down',
    favorite: 'star',
    filter: 'funnel',
    gift_money: 'gift',
    goback: 'arrow-left',
    goto: 'chevron-right',
    group: 'users-round',
    history: 'rotate-ccw-clock',
    hot: 'flame',
    message: 'mail',
    more_horizontal: 'ellipsis',
    ranklist: 'trophy',
    reduce: 'minus',
    scan: 'scan-line',
    search: 'search',
    service: 'headset',
    setting: 'settings',
    tag: 'tag',
    thumbup: 'thumbs-up',
    tip: 'circle-exclamation-point',
    unexpand: 'chevron-up',
    userlist: 'users',
    vip: 'gem',
    vipcard: 'credit-card',
  },
  my: {
    bugreport: 'message-square-text',
    like: 'thumbs-up',
    moneyconvert: 'arrow-left-right',
    order: 'receipt-text',
    playrecord: 'rotate-ccw-clock',
    profit: 'chart-line',
    rchg: 'banknote',
    rec_id: 'id-card',
    redeem: 'ticket',
    shop: 'shopping-bag',
    videos: 'clapperboard',
    vip: 'crown',
    withdraw: 'hand-coins',
  },
  agent: {
    cash: 'banknote-arrow-up',
    money: 'badge-percent',
    public: 'chart-pie',
    share: 'share-2',
    toggle: 'handshake',
    wallet: 'wallet',
  },
  player: { fullscreen: 'maximize', exitfullscreen: 'minimize' },
  vipprivilege: {
    comment: 'message-circle-more',
    download: 'download',
    hd: 'hd',
    noad: 'megaphone-off',
    speed: 'gauge',
  },
};

const own = {
  'common/defaultavatar': person,
  'common/play': filledPlay,
  'common/video': video,
  'player/pause': filledPause,
  'player/play': filledPlay,
};

/**
 * Maps a path to a function that draws it, so loading this module opens no icon. Those from lucide
 * answer a promise, so await the result.
 */
export const icons = {};
for (const [folder, names] of Object.entries(fromLucide)) {
  for (const [name, source] of Object.entries(names)) icons[`images/${folder}/${name}.svg`] = () => lucide(source);
}
for (const [path, inner] of Object.entries(own)) icons[`images/${path}.svg`] = () => icon(inner);
