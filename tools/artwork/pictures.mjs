// Pictures made of painted ones (painted/, drawn for this client) and of drawings.
import { join } from 'node:path';
import { appIcon, boatIn, brand, mark, tabs } from './drawings.mjs';
import { embed, shoot, smallPng, webp } from './studio.mjs';

const painted = (name) => embed(join(import.meta.dirname, 'painted', `${name}.webp`));
const cover = 'position:absolute;inset:0;width:100%;height:100%;object-fit:cover';
const shade = (background) => `<div style="position:absolute;inset:0;background:${background}"></div>`;

const tab = (inner, color) => async () => {
  const svg = `<svg viewBox="0 0 24 24" color="${color}" fill="none" stroke="currentColor" stroke-width="1.7" stroke-linecap="round" stroke-linejoin="round">${inner}</svg>`;
  return smallPng(await shoot(svg, { width: 22, height: 22 }), 100);
};

async function splash() {
  const light = 'linear-gradient(rgb(255 246 241 / 0) 58%, rgb(255 246 241 / .66) 80%, rgb(255 247 243 / .92))';
  const html = `<img src="${await painted('cloud_sail')}" style="${cover};filter:saturate(1.2) contrast(1.08) brightness(1.03)">${shade(light)}`;
  return smallPng(await shoot(html, { width: 360, height: 780, scale: 2 }), 100);
}

/** Ground of a membership card: metal at the right, dark at the left, where white words stand. */
const card = (name, tint) => async () => {
  const deep = `linear-gradient(100deg, ${tint} 35%, rgb(from ${tint} r g b / .55) 68%, rgb(from ${tint} r g b / .35))`;
  const html = `<img src="${await painted(name)}" style="${cover}">
    <div style="position:absolute;inset:0;mix-blend-mode:multiply;background:${deep}"></div>
    <svg viewBox="0 0 36 36" style="position:absolute;right:18px;bottom:-30px;width:160px;opacity:.16">${boatIn('#fff', 'rgb(255 255 255 / .6)', '#fff')}</svg>`;
  return webp(await shoot(html, { width: 369, height: 200 }));
};

export const pictures = {
  'images/icon.svg': () => appIcon,
  'images/splash/bg.png': splash,
  'images/splash/logo.png': async () => smallPng(await shoot(mark, { width: 48, height: 48, scale: 4 }), 100),
  'images/vipplan/30.webp': card('bronze', '#9A5230'),
  'images/vipplan/90.webp': card('silver', '#6B7A90'),
  'images/vipplan/365.webp': card('gold', '#A86A14'),
  'images/vipplan/999.webp': card('night', '#3A4680'),
};
for (const [name, { off, on }] of Object.entries(tabs)) {
  const path = `images/nav/tab_ic_${name}`;
  pictures[`${path}.png`] = tab(off, '#757575');
  pictures[`${path}_dark.png`] = tab(off, '#BDBDBD');
  pictures[`${path}_sel.png`] = tab(on, brand);
}
