// Turns pages of HTML and SVG into pictures.
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { chromium } from '@playwright/test';
import sharp from 'sharp';

let browser;

/** A PNG of `html`, `width` × `height` CSS pixels at `scale`, on a clear ground. */
export async function shoot(html, { width, height, scale = 3 }) {
  browser ??= await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' });
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: scale });
  await page.setContent(`<!doctype html><meta charset="utf-8"><style>
    * { box-sizing: border-box; margin: 0 }
    body { position: relative; width: ${width}px; height: ${height}px; overflow: hidden; font-family: "Noto Sans CJK SC", sans-serif }
    body > svg:only-child { display: block; width: 100%; height: 100% }
    .ground { position: absolute; inset: 0; width: 100%; height: 100%; object-fit: cover }
  </style><body>${html}`);
  await page.evaluate(() => Promise.all([...document.images].map((image) => image.decode())));
  const png = await page.screenshot({ omitBackground: true });
  await page.close();
  return png;
}

export const closeStudio = () => browser?.close();

/** PNG of few colours: half to a quarter of the size, no visible difference on drawn pictures. */
export const smallPng = (picture, { size = null, quality = 100 } = {}) =>
  sharp(picture).resize(size).png({ palette: true, quality, effort: 10 }).toBuffer();
export const webp = (picture, quality = 82) =>
  sharp(picture).webp({ quality, effort: 6, smartSubsample: true }).toBuffer();
export const jpeg = (picture, quality = 82) => sharp(picture).jpeg({ quality, mozjpeg: true }).toBuffer();

export const paintedFile = (name) => join(import.meta.dirname, 'painted', `${name}.webp`);
const address = async (file) => `data:image/webp;base64,${(await readFile(file)).toString('base64')}`;

/** Pictures as addresses that a page can show: one of painted/, an emoji. */
export const painted = (name) => address(paintedFile(name));
export const emojiFile = (sign) => {
  const points = [...sign].map((one) => one.codePointAt(0).toString(16)).join('-');
  return fileURLToPath(import.meta.resolve(`@lobehub/fluent-emoji-3d/assets/${points}.webp`));
};
export const emoji = (sign) => address(emojiFile(sign));
