/*
 * Reads the style sheets and TypeScript sources as plain text and checks them with regular
 * expressions, without a browser. The first three tests look at sheets alone; the last two compare
 * the names in use with those that are defined. Offenders are gathered into lists that must be
 * empty, so a failure shows them, and minimum counts keep some searches from passing because they
 * found nothing.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { expect, test } from 'vitest';

const sources = fileURLToPath(new URL('../src/', import.meta.url));
const files = readdirSync(sources, { recursive: true, encoding: 'utf8' }).filter((name) => name.endsWith('.css'));

test('no style is for whatever follows something: each page that opens would have all others styled anew', () => {
  expect(files.length).toBeGreaterThan(100);
  expect(files.filter((name) => /[+~]\s*\*/.test(readFileSync(sources + name, 'utf8')))).toEqual([]);
});

test('columns share the width whatever stands in them: a bare 1fr is as wide as its longest word', () => {
  // `minmax(0, 1fr)` passes, while `repeat(2, 1fr)` is found: right before its `1fr` stands no
  // `minmax(` with a first value.
  const bare = files.filter((name) => /(?<!minmax\([^;]*, )\b1fr\b/.test(readFileSync(sources + name, 'utf8')));
  expect(bare).toEqual([]);
});

test('no clamped text has a lower padding: the line after "…" would show in it', () => {
  // Matches only innermost blocks, so a rule inside a media query is judged by itself.
  const rules = files.flatMap((name) =>
    [...readFileSync(sources + name, 'utf8').matchAll(/[^{}]*\{[^{}]*\}/g)].map(([rule]) => name + rule),
  );
  const clamped = rules.filter((rule) => rule.includes('-webkit-line-clamp'));
  expect(clamped.length).toBeGreaterThan(10);
  const padded = /padding(-block|-bottom)?:(?! *0( |;)(?![^;]*\d+ [^;]*;))/;
  expect(clamped.filter((rule) => padded.test(rule))).toEqual([]);
});

const code = readdirSync(sources, { recursive: true, encoding: 'utf8' }).filter((name) => /\.tsx?$/.test(name));

test('every class that a view names is in its style sheet', () => {
  let named = 0;
  const missing = code.flatMap((file) => {
    const text = readFileSync(sources + file, 'utf8');
    return [...text.matchAll(/^import (\w+) from '(.+\.module\.css)';$/gm)].flatMap(([, name, path]) => {
      // `@/` stands for the source folder; other paths start from the importing file.
      const sheet = readFileSync(
        path!.startsWith('@/') ? sources + path!.slice(2) : join(sources, dirname(file), path!),
        'utf8',
      );
      // A class has to begin with a letter, which keeps out numbers such as `.5s`.
      const classes = new Set([...sheet.matchAll(/\.([a-zA-Z]\w*)/g)].map(([, one]) => one));
      const used = [...text.matchAll(new RegExp(`\\b${name}\\.(\\w+)`, 'g'))].map(([, one]) => one);
      named += used.length;
      return used.filter((one) => !classes.has(one)).map((one) => `${file}: ${one}`);
    });
  });
  expect(named).toBeGreaterThan(1000);
  expect(missing).toEqual([]);
});

test('every variable that a style or a view names has a value', () => {
  const text = (names: string[]) => names.map((name) => readFileSync(sources + name, 'utf8')).join('\n');
  const [sheets, views] = [text(files), text(code)];
  const found = (all: string, pattern: RegExp) => [...all.matchAll(pattern)].map(([, name]) => name!);
  const given = new Set([
    ...found(sheets, /(--[\w-]+)\s*:/g),
    ...found(views, /['"](--[\w-]+)['"]\]?:/g),
    ...found(views, /setProperty\(\s*['"](--[\w-]+)/g),
  ]);
  // `var(--gap)` needs a value from elsewhere; `var(--gap, 4px)` does not match, as it brings its
  // own. Quoted names that are keys are found here too, but they already count as given.
  const named = new Set([...found(sheets + views, /var\((--[\w-]+)\)/g), ...found(views, /['"](--[\w-]+)['"]/g)]);
  expect(named.size).toBeGreaterThan(150);
  expect([...named].filter((name) => !given.has(name))).toEqual([]);
});
