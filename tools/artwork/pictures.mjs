// Pictures made of painted ones (painted/, drawn for this client), emoji and drawings.
import { agentLevels, sharePoster, walletGuide } from './boards.mjs';
import { appIcon, boatIn, brand, mark, tabs } from './drawings.mjs';
import { emoji, emojiFile, jpeg, painted, paintedFile, shoot, smallPng, webp } from './studio.mjs';

/**
 * Answers a function, not a picture: the browser starts only once that function is called. The
 * shapes use currentColor, which takes its value from the `color` attribute, so one drawing serves
 * several tints.
 */
const tab = (inner, color) => async () => {
  const svg = `<svg viewBox="0 0 24 24" color="${color}" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round">${inner}</svg>`;
  // The svg must stay the only element of the page: only then does the studio's style stretch it
  // to the full 22 × 22. At the default scale of 3 the file measures 66 × 66.
  return smallPng(await shoot(svg, { width: 22, height: 22 }));
};

async function splash() {
  // Clear down to 58 % of the height, about 452 of 780 pixels, then ever lighter towards the
  // bottom edge.
  const light = 'linear-gradient(rgb(255 246 241 / 0) 58%, rgb(255 246 241 / .66) 80%, rgb(255 247 243 / .92))';
  const html = `<img class="ground" src="${await painted('cloud_sail')}" style="filter:saturate(1.2) contrast(1.08) brightness(1.03)">
    <div class="ground" style="background:${light}"></div>`;
  return smallPng(await shoot(html, { width: 360, height: 780, scale: 2 }));
}

/** Ground of a membership card: metal, darkened where white words stand. */
const card = (name, tint) => async () => {
  // `rgb(from …)` keeps the tint and changes only its opacity. Multiplied with the metal, #9A5230
  // leaves 154/255, about 60 %, of the red at the left; at the right end, with opacity .35, it
  // leaves .65 + .35 × .60, about 86 %, so the metal shows through.
  const deep = `linear-gradient(100deg, ${tint} 35%, rgb(from ${tint} r g b / .55) 68%, rgb(from ${tint} r g b / .35))`;
  // The order counts: multiply darkens what is already painted, so the tint must follow the
  // picture, and the boat comes last to stay white. The boat hangs 30 pixels below the edge and is
  // cut off there.
  const html = `<img class="ground" src="${await painted(name)}">
    <div class="ground" style="mix-blend-mode:multiply;background:${deep}"></div>
    <svg viewBox="0 0 36 36" style="position:absolute;right:18px;bottom:-30px;width:160px;opacity:.16">${boatIn('#fff', 'rgb(255 255 255 / .6)', '#fff')}</svg>`;
  return webp(await shoot(html, { width: 369, height: 200 }));
};

/** A coin over a red label: floats at the edge of the home page. */
async function agentButton() {
  // The coin is centred, 13 + 12.5 being half of 51. The label covers the lowest 16 pixels, from
  // 20 down, and comes second so that it lies over the foot of the coin.
  const html = `<img src="${await emoji('🪙')}" style="position:absolute;left:13px;top:0;width:25px">
    <div style="position:absolute;inset:auto 0 0;height:16px;border-radius:8px;background:linear-gradient(#F4574F,#CB2A2C);border:1px solid #FFE3B0;color:#fff;font-size:9.5px;font-weight:600;line-height:13.5px;text-align:center">代理计划</div>`;
  return webp(await shoot(html, { width: 51, height: 36, scale: 4 }), 90);
}

async function bindPhone() {
  // The phone spans 8 to 96 and the lock 58 to 102; the lock comes later and so lies in front.
  const html = `<img src="${await emoji('📱')}" style="position:absolute;left:8px;top:0;width:88px;filter:saturate(1.1) brightness(1.08)">
    <img src="${await emoji('🔒')}" style="position:absolute;right:2px;bottom:0;width:44px">`;
  return smallPng(await shoot(html, { width: 104, height: 92 }));
}

/**
 * Paths below assets/, each with a function that make.mjs calls and awaits before writing. Plain
 * text such as appIcon therefore needs a function around it. Entries that take a paintedFile or
 * emojiFile hand sharp the path and need no browser.
 */
export const pictures = {
  'images/icon.svg': () => appIcon,
  'images/splash/bg.png': splash,
  'images/splash/logo.png': async () => smallPng(await shoot(mark, { width: 48, height: 48, scale: 4 })),
  'images/login/day.webp': () => webp(paintedFile('sail_day')),
  'images/login/night.webp': () => webp(paintedFile('sail_night')),
  'images/nav/ai_girl.png': () => smallPng(paintedFile('girl'), { size: 224 }),
  'images/btn_agent.webp': agentButton,
  'images/user/banner.jpg': () => jpeg(paintedFile('peaks'), 80),
  'images/game/gamebg.webp': async () => {
    const html = `<img class="ground" src="${await painted('gamepad')}" style="filter:saturate(.68) hue-rotate(-12deg) brightness(.96)">`;
    return webp(await shoot(html, { width: 393, height: 464, scale: 2 }));
  },
  'images/vipplan/30.webp': card('bronze', '#9A5230'),
  'images/vipplan/90.webp': card('silver', '#6B7A90'),
  'images/vipplan/365.webp': card('gold', '#A86A14'),
  'images/vipplan/999.webp': card('night', '#3A4680'),
  'images/agent/agent.webp': agentLevels,
  'images/publicity/sharecover.webp': sharePoster,
  'images/nxpaystudy.webp': walletGuide,
  'images/common/coins.png': () => smallPng(emojiFile('🪙'), { size: 168 }),
  'images/common/bindphone.png': bindPhone,
};
// `let` gives each function its own index; with one shared variable all of them would look for
// number 12 by the time they run.
for (let index = 0; index < 12; index++) {
  pictures[`images/avatar/${index}.jpg`] = () => jpeg(paintedFile(`avatars/${index}`), 84);
}
// Three files for each tab: `home` gives tab_ic_home.png and tab_ic_home_dark.png, the same
// outline in two greys, and tab_ic_home_sel.png, the filled shape in the brand colour.
for (const [name, { off, on }] of Object.entries(tabs)) {
  const path = `images/nav/tab_ic_${name}`;
  pictures[`${path}.png`] = tab(off, '#757575');
  pictures[`${path}_dark.png`] = tab(off, '#BDBDBD');
  pictures[`${path}_sel.png`] = tab(on, brand);
}
