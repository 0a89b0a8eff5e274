import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const styles = fileURLToPath(new URL('../src/', import.meta.url));
const withoutNotes = (css) => css.replaceAll(/\/\*[\s\S]*?\*\//g, '');
const definitions = (css) => [...css.matchAll(/(--[\w-]+):\s*([^;{}]+);/g)].map(([, name, value]) => [name, value]);
/** What a view gives its elements: `style={{ '--part': 0.5 }}`. */
const namesInViews = (code) => [...code.matchAll(/'(--[\w-]+)'(?=:|,)/g)].map(([, name]) => name);

/** The tokens that have one value everywhere, by their names. */
function readConstants() {
  const files = readdirSync(styles, { recursive: true, encoding: 'utf8' });
  const read = (name) => readFileSync(styles + name, 'utf8');
  const sheets = files.filter((name) => name.endsWith('.css')).map((name) => withoutNotes(read(name)));
  const views = files.filter((name) => /\.tsx?$/.test(name)).map(read);
  const names = [...sheets.flatMap(definitions).map(([name]) => name), ...views.flatMap(namesInViews)];
  const own = definitions(withoutNotes(readFileSync(`${styles}core/theme/tokens.css`, 'utf8')));
  return new Map(
    own.filter(([name, value]) => !value.includes('env(') && names.indexOf(name) === names.lastIndexOf(name)),
  );
}

const design = /calc\(\s*(-?[\d.]+) \* var\(--dp\)\s*\)/g;
const shortFont = /font:\s*(\d+) ([\d.]+px) ?\/ ?([\d.]+(?:px)?) var\(--font\)/g;

/**
 * Writes constants where the sources name them. The engine reads a value with a variable anew for every element, which
 * costs more than everything else that a page's first frame needs. `rem` is a hundred design units, and every element
 * has the client's font from the page's body.
 */
export function cssConstants() {
  let constants;
  const write = (css) => {
    let text = css;
    for (let before = ''; before !== text; ) {
      before = text;
      text = text.replaceAll(/var\((--[\w-]+)\)/g, (use, name) =>
        name !== '--font' && constants.has(name) ? constants.get(name).trim().replaceAll(/\s+/g, ' ') : use,
      );
    }
    return text
      .replaceAll(design, (_, units) => `${Number((units / 100).toFixed(5))}rem`)
      .replaceAll(
        shortFont,
        'font-style: normal; font-variant: normal; font-weight: $1; font-size: $2; line-height: $3',
      );
  };
  return {
    name: 'css-constants',
    apply: 'build',
    enforce: 'pre',
    transform(css, id) {
      if (!/\.css($|\?)/.test(id) || !id.startsWith(styles)) return undefined;
      constants ??= readConstants();
      return { code: id.includes('theme/tokens.css') ? css : write(css), map: null };
    },
  };
}
