/*
 * Checks work on the sources with a running host: a saved file reaches the open page without a
 * step by the test. Both tests work in a temporary folder, so that saving never touches the real
 * sources. The first uses a tiny page and also asks for its script from outside; the second copies
 * the whole client and looks at what a save leaves in place.
 */
import { cp, mkdir, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from '@playwright/test';
import { root } from '../tools/setup.mjs';
import { Client } from './support/client';
import { startProgram } from './support/program';

test('while someone works on the sources the open page follows them, behind the same lock', async ({
  page,
  request,
}) => {
  const sources = await mkdtemp(join(tmpdir(), 'lumacast-dev-'));
  await writeFile(join(sources, 'index.html'), '<div id="root"></div><script type="module" src="/main.ts"></script>');
  await writeFile(join(sources, 'main.ts'), 'document.body.append("one" as string)');
  const host = await startProgram('host', ['--data', join(sources, 'data'), '--dev', sources]);
  await page.goto(host.said.address);
  await expect(page.getByText('one')).toBeVisible();
  // `request` does not share the page's cookies, so it stands for somebody who never opened the
  // address that the host gave out.
  expect((await request.get(new URL('/main.ts', host.said.address).href)).status()).toBe(403);
  await writeFile(join(sources, 'main.ts'), 'document.body.append("two" as string)');
  await expect(page.getByText('two')).toBeVisible();
  await host.kill();
  await rm(sources, { recursive: true });
});

test('a page whose file is saved keeps what was typed, and goes on working', { tag: '@alone' }, async ({ page }) => {
  const sources = await mkdtemp(join(tmpdir(), 'lumacast-dev-'));
  const configuration = ['vite.config.ts', 'tools/css_constants.mjs', 'tsconfig.base.json', 'tsconfig.json'];
  // What the test or vite may write to is copied, while the assets are only linked.
  for (const name of ['src', 'index.html', 'package.json', ...configuration])
    await cp(join(root, name), join(sources, name), { recursive: true });
  await symlink(join(root, 'assets'), join(sources, 'assets'));
  // A folder of its own for the packages, since vite keeps its own work in there.
  await mkdir(join(sources, 'node_modules'));
  for (const name of await readdir(join(root, 'node_modules')))
    if (!name.startsWith('.')) await symlink(join(root, 'node_modules', name), join(sources, 'node_modules', name));

  const client = await Client.start({}, '--dev', sources);
  await client.openHome(page);
  await page.evaluate(() => window.phone!.open('/search'));
  const field = page.getByTestId('search_page').getByRole('textbox');
  const file = join(sources, 'src/features/search/search_index_page.tsx');
  const before = await readFile(file, 'utf8');
  // Each save starts from the text as it was first read, so the second hint replaces the original
  // one and not 片名.
  const save = (hint: string) => writeFile(file, before.replace('"请输入关键词"', `"${hint}"`));
  await save('片名');
  await expect(page.getByPlaceholder('片名', { exact: true })).toBeVisible();
  await field.fill('月光');
  await save('片名或标签');
  // The new hint shows that the change has arrived, and the value that the field was not built
  // anew.
  await expect(page.getByPlaceholder('片名或标签')).toHaveValue('月光');
  // Enter has to start a search, which shows that the page still works after two changes.
  await field.press('Enter');
  await expect(page.getByTestId('search_page').getByRole('article').first()).toBeVisible();
  await client.close();
  await rm(sources, { recursive: true });
});
