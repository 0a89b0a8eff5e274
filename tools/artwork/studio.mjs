// Turns pages of HTML and SVG into pictures.
import { chromium } from 'playwright';
import sharp from 'sharp';

let browser;

/** A PNG of `html`, `width` × `height` CSS pixels at `scale`, on a clear ground. */
export async function shoot(html, { width, height, scale = 3 }) {
  browser ??= await chromium.launch({ executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' });
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: scale });
  await page.setContent(
    `<!doctype html><meta charset="utf-8"><style>*{box-sizing:border-box;margin:0}body{width:${width}px;height:${height}px;overflow:hidden;font-family:"Noto Sans CJK SC",sans-serif}body>svg{display:block;width:100%;height:100%}</style><body>${html}`,
  );
  await page.evaluate(() => document.fonts.ready);
  const png = await page.screenshot({ omitBackground: true });
  await page.close();
  return png;
}

export const closeStudio = () => browser?.close();

/** PNG of few colours: half to a quarter of the size, no visible difference on drawn pictures. */
export const smallPng = (picture, quality = 90) =>
  sharp(picture).png({ palette: true, quality, effort: 10, compressionLevel: 9 }).toBuffer();
export const webp = (picture, quality = 82) =>
  sharp(picture).webp({ quality, effort: 6, smartSubsample: true }).toBuffer();
export const jpeg = (picture, quality = 82) => sharp(picture).jpeg({ quality, mozjpeg: true }).toBuffer();

/** An own picture as an address that a page can show. */
export const embed = async (file, format = 'png') =>
  `data:image/${format};base64,${(await sharp(file).toFormat(format, { quality: 95 }).toBuffer()).toString('base64')}`;
