import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from '@playwright/test';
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
  expect((await request.get(new URL('/main.ts', host.said.address).href)).status()).toBe(403);
  await writeFile(join(sources, 'main.ts'), 'document.body.append("two" as string)');
  await expect(page.getByText('two')).toBeVisible();
  await host.kill();
  await rm(sources, { recursive: true });
});
