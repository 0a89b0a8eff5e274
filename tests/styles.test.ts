import { readdirSync, readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';

const sources = fileURLToPath(new URL('../src/', import.meta.url));
const files = readdirSync(sources, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.css'));

test('no style is for whatever follows something: each page that opens would have all others styled anew', () => {
  expect(files.length).toBeGreaterThan(100);
  expect(files.filter((name) => /[+~]\s*\*/.test(readFileSync(sources + name, 'utf8')))).toEqual([]);
});
