// Writes assets/, the list of emoji and the local service's advertisements. Only needed to change a picture; first run `npm install` in this folder.
// `node tools/artwork/make.mjs images/nav asset` writes only what begins so.
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { ads } from './ads.mjs';
import { animations } from './animations.mjs';
import { emojiPictures, emojiSource } from './emoji.mjs';
import { pictures } from './pictures.mjs';
import { closeStudio } from './studio.mjs';

const project = join(import.meta.dirname, '../..');
const under = (folder, list) => Object.entries(list).map(([path, draw]) => [path, join(project, folder, path), draw]);
const wanted = process.argv.slice(2);
let count = 0;
try {
  for (const [path, file, draw] of [
    ...under('assets', { ...animations, ...pictures, ...emojiPictures, ...emojiSource }),
    ...under('service/media', ads),
  ]) {
    if (wanted.length && !wanted.some((start) => path.startsWith(start))) continue;
    await mkdir(dirname(file), { recursive: true });
    await writeFile(file, await draw());
    count++;
  }
} finally {
  await closeStudio();
}
console.log(`${count} written`);
