/*
 * A memory game over sixteen buttons, two for each picture. A click puts the image into its button
 * and the button into `open`; the second one calls compare, which keeps an equal pair or turns
 * both back after 700 ms.
 */
import { el } from '../kit.js';
import { shuffled, table } from './table.js';

const PICTURES = ['fox', 'panda', 'cat-orange', 'dog-shiba', 'frog-face', 'rabbit-face', 'penguin-face', 'chick-face'];
const grid = el('div', { class: 'grid', style: 'grid-template-columns: repeat(4, 1fr)' });
let open = [];
let left;
let tries;

const game = table({
  field: grid,
  hint: '翻开两张一样的，越少翻错分越高',
  start() {
    open = [];
    left = PICTURES.length;
    tries = 0;
    grid.replaceChildren(...shuffled([...PICTURES, ...PICTURES]).map(tile));
  },
});

function tile(picture) {
  const button = el('button', { 'aria-label': '未翻开' });
  button.onclick = () => {
    // An image inside means face up, so that card takes no second click; further cards wait while
    // two lie open.
    if (button.firstChild || open.length === 2) return;
    button.append(el('img', { src: `/pages/media/avatars/${picture}.webp`, alt: picture }));
    button.ariaLabel = picture;
    open.push(button);
    if (open.length === 2) compare();
  };
  return button;
}

function compare() {
  const [first, second] = open;
  tries += 1;
  if (first.ariaLabel === second.ariaLabel) {
    open = [];
    left -= 1;
    // A pair on the first try gives 97 points; from the 30th try on it stays at 10.
    game.add(Math.max(10, 100 - tries * 3));
    for (const each of [first, second]) each.style.outline = '3px solid #4fd0ad';
    if (left === 0) game.over(`翻了 ${tries} 次，全找到了`);
    return;
  }
  setTimeout(() => {
    for (const each of open) {
      each.replaceChildren();
      each.ariaLabel = '未翻开';
    }
    open = [];
  }, 700);
}
