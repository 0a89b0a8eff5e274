// Writes assets/ and the list of emoji. Only needed to change a picture; first run `npm install` in this folder.
// `node tools/artwork/make.mjs images/nav asset` writes only what begins so.
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { animations } from './animations.mjs';
import { emojiPictures, emojiSource } from './emoji.mjs';
import { pictures } from './pictures.mjs';
import { closeStudio } from './studio.mjs';

const assets = join(import.meta.dirname, '../../assets');
const wanted = process.argv.slice(2);
let count = 0;
try {
  for (const [path, draw] of Object.entries({
    ...animations,
    ...pictures,
    ...emojiPictures,
    ...emojiSource,
  })) {
    if (wanted.length && !wanted.some((start) => path.startsWith(start))) continue;
    await mkdir(dirname(join(assets, path)), { recursive: true });
    await writeFile(join(assets, path), await draw());
    count++;
  }
} finally {
  await closeStudio();
}
console.log(`${count} written`);
