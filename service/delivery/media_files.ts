import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { dirname, join, parse } from 'node:path';
import { fileURLToPath } from 'node:url';

/** The service runs from its source in tests and bundled otherwise; its files stay where they are. */
function findDirectory(): string {
  for (let place = dirname(fileURLToPath(import.meta.url)); ; place = dirname(place)) {
    const media = join(place, 'service', 'media');
    if (existsSync(media)) return media;
    if (place === dirname(place)) throw new Error('service/media is missing');
  }
}

export const mediaDirectory = findDirectory();

/** Names such as "covers/ramen" of all pictures, with the file behind each. */
export function listPictures(): Map<string, string> {
  const found = new Map<string, string>();
  for (const folder of readdirSync(mediaDirectory, { withFileTypes: true })) {
    if (!folder.isDirectory()) continue;
    for (const file of readdirSync(join(mediaDirectory, folder.name))) {
      const { name, ext } = parse(file);
      if (ext === '.webp' || ext === '.jpg')
        found.set(`${folder.name}/${name}`, join(mediaDirectory, folder.name, file));
    }
  }
  return found;
}

export const readClip = (name: string): Buffer => readFileSync(join(mediaDirectory, 'clips', `${name}.mp4`));
