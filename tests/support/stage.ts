import { mkdtemp, rm } from 'node:fs/promises';
import { createServer, type RequestListener } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { test as base, expect } from '@playwright/test';
import { build } from 'vite';
import { composeSettings } from '@/platform/contract/settings';
import { createHost } from '@/platform/host/create_host';
import { openDoor } from '@/platform/host/door/door';
import { builtPage } from '@/platform/host/door/page_source';
import { keptIn } from './client';

export { expect };

/** A web site of the test's own. */
export interface Site {
  origin: string;
  /** Paths in the order in which they were asked for. */
  asked: string[];
  answer: RequestListener;
}

async function openSite(): Promise<{ site: Site; close: () => void }> {
  const site: Site = { origin: '', asked: [], answer: (_, response) => void response.writeHead(404).end() };
  const server = createServer((request, response) => {
    site.asked.push(`${request.method} ${request.url}`);
    site.answer(request, response);
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  site.origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return { site, close: () => server.close() && server.closeAllConnections() };
}

interface Stage {
  /** What the phone has written down. */
  kept(): Promise<string>;
  restartHost(): Promise<void>;
}

/** The bare phone with two web sites that its settings name, and one that they do not. */
export const test = base.extend<{ sites: [Site, Site, Site]; stage: Stage }, { stagePage: string }>({
  stagePage: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures from the pattern.
    async ({}, use) => {
      const directory = await mkdtemp(join(tmpdir(), 'lumacast-stage-'));
      await build({
        configFile: fileURLToPath(new URL('../../vite.config.ts', import.meta.url)),
        root: fileURLToPath(new URL('./stage', import.meta.url)),
        publicDir: false,
        logLevel: 'warn',
        build: {
          outDir: directory,
          emptyOutDir: true,
          // The client's own division would bring its home along.
          rolldownOptions: { output: { codeSplitting: true } },
        },
      });
      await use(directory);
      await rm(directory, { recursive: true, force: true });
    },
    { scope: 'worker' },
  ],
  // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures from the pattern.
  sites: async ({}, use) => {
    const opened = await Promise.all([openSite(), openSite(), openSite()]);
    await use(opened.map(({ site }) => site) as [Site, Site, Site]);
    for (const { close } of opened) close();
  },
  stage: async ({ page, sites, stagePage }, use) => {
    const data = await mkdtemp(join(tmpdir(), 'lumacast-'));
    const settings = composeSettings({ speedTests: [sites[0].origin, sites[1].origin] }, 'http://127.0.0.1:9');
    const pageOptions = { settings, test: true };
    const start = async (port: number) => {
      const host = createHost({ data, settings });
      const door = await openDoor(host, { port, tokens: ['stage'], page: builtPage(stagePage), pageOptions });
      return { door, stop: () => Promise.all([door.close(), host.close()]) };
    };
    let running = await start(0);
    await page.goto(running.door.address);
    await page.waitForFunction(() => window.stage);
    await use({
      kept: () => keptIn(data),
      async restartHost() {
        await running.stop();
        running = await start(running.door.port);
      },
    });
    await page.close();
    await running.stop();
    await rm(data, { recursive: true, force: true });
  },
});
