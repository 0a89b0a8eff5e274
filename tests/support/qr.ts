/*
 * Decodes, here in Node, the code in the picture whose file name sorts last in the `gallery`
 * folder of a phone's data directory.
 */
import { readdir, readFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';

const reader = createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm');

/** The text of the code in the newest picture of the phone's gallery. */
export async function readSavedCode(data: string): Promise<string | undefined> {
  const gallery = join(data, 'gallery');
  // Last in text order of the names, not by file time; the folder must hold a picture, or `join`
  // throws.
  const newest = (await readdir(gallery)).sort().at(-1)!;
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(await readFile(reader)).buffer } });
  return (await readBarcodes(new Uint8Array(await readFile(join(gallery, newest)))))[0]?.text;
}
