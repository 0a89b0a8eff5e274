import { mkdtemp, rename, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import type { Page } from '@playwright/test';
import { build } from 'vite';
import { test } from '../../tests/support/client';
import { startProgram } from '../../tests/support/program';
import { root } from '../setup.mjs';

interface Contest {
  /** Each answers the milliseconds of one turn. */
  baseline: () => Promise<number>;
  subject: () => Promise<number>;
  turns?: number;
}

const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!;

interface Fixtures {
  /** Builds a page such as "network/client.html" of this folder and opens it, with a host and the service behind it. */
  openPage(file: string): Promise<Page>;
  /** Lets both take turns, so that a busy moment of the machine hits both, and notes their medians. */
  compare(contest: Contest): Promise<void>;
  /** Notes a size in kilobytes. */
  weigh(kilobytes: number): void;
}

/**
 * One row of the table: its name is the row's. The browser may read other origins, so that a bare page can ask the
 * local service directly.
 */
export const bench = test.extend<Fixtures>({
  openPage: async ({ context, service }, use) => {
    const closing: (() => Promise<unknown>)[] = [];
    await use(async (file) => {
      const directory = await mkdtemp(join(tmpdir(), 'lumacast-bench-'));
      const source = join(root, 'tools/bench', file);
      await build({
        configFile: join(root, 'vite.config.ts'),
        root: join(source, '..'),
        publicDir: false,
        logLevel: 'error',
        build: { outDir: join(directory, 'page'), rolldownOptions: { input: source } },
      });
      const built = join(directory, 'page');
      await rename(join(built, basename(file)), join(built, 'index.html'));
      const host = await startProgram('host', [
        '--data',
        join(directory, 'data'),
        '--service',
        service.address,
        '--page',
        built,
      ]);
      closing.push(
        () => host.kill(),
        () => rm(directory, { recursive: true, force: true }),
      );
      const page = await context.newPage();
      await page.goto(host.said.address);
      await page.waitForURL((url) => url.pathname === '/');
      return page;
    });
    for (const close of closing) await close();
  },
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures from the pattern.
  compare: async ({}, use, info) => {
    await use(async ({ baseline, subject, turns = 15 }) => {
      const times = { baseline: [] as number[], subject: [] as number[] };
      // The first turn of each warms up.
      for (let turn = -1; turn < turns; turn += 1) {
        const one = { baseline: await baseline(), subject: await subject() };
        if (turn < 0) continue;
        times.baseline.push(one.baseline);
        times.subject.push(one.subject);
      }
      info.annotations.push({ type: 'baseline', description: String(median(times.baseline)) });
      info.annotations.push({ type: 'subject', description: String(median(times.subject)) });
    });
  },
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures from the pattern.
  weigh: async ({}, use, info) => {
    await use((kilobytes) => info.annotations.push({ type: 'subject', description: String(kilobytes) }));
  },
});
