import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { test as base, type Client, expect } from './support/client';
import { startProgram } from './support/program';

/** Errors that nobody catches are what these scenarios are about. */
const test = base.extend<{ noPageErrors: undefined }>({ noPageErrors: undefined });

interface Report {
  message: string;
  breadcrumbs: string[];
}

const stored = async ({ data }: Client): Promise<Report[]> =>
  JSON.parse(await readFile(join(data, 'documents/pending_crash_reports.json'), 'utf8').catch(() => '[]'));

async function openHome(client: Client, page: Page): Promise<void> {
  await client.openHome(page);
}

/** A host that throws what it is told, where nothing catches it. */
async function startFragileHost({ address, data, service }: Client) {
  const program = 'process.once("message", (text) => { throw new Error(text) })';
  process.env.NODE_OPTIONS = `--import=data:text/javascript,${encodeURIComponent(program)}`;
  const places = ['--data', data, '--service', service, '--settings', join(data, 'settings.json')];
  const starting = startProgram('host', [...places, '--test', '--port', new URL(address).port]);
  delete process.env.NODE_OPTIONS;
  return (await starting).process;
}

test('an error anywhere is one report, kept until there is an address and posted once', async ({
  client,
  page,
  service,
}) => {
  await client.stopHost();
  const host = await startFragileHost(client);
  await openHome(client, page);
  await page.evaluate(() => {
    setTimeout(() => {
      throw new Error('in a page');
    });
    void Promise.reject(new Error('in a promise'));
    new Worker(URL.createObjectURL(new Blob(['throw new Error("in a worker")'])));
  });
  const messages = async () =>
    (await stored(client)).map(({ message }) => message.replace(/^Uncaught | \(blob:.*\)$/g, '')).sort();
  const ofPage = ['Error: in a page', 'Error: in a promise', 'Error: in a worker'];
  await expect.poll(messages).toEqual(ofPage);
  host.send('on the host');
  await new Promise((ended) => host.once('close', ended));
  await client.startHost();
  await expect.poll(messages).toEqual([...ofPage, 'Error: on the host'].sort());
  for (const { breadcrumbs } of await stored(client))
    expect(breadcrumbs.at(-1)).toMatch(/^\[20\d\d-\d\d-\d\dT[\d:.]+\] 页面访问: \S+$/);

  const posted = async () => (await service.requests('/api/monitoring/crash')).length;
  expect(await posted()).toBe(0);
  await client.stopHost();
  await writeFile(join(client.data, 'settings.json'), JSON.stringify({ monitoring: client.service }));
  await client.startHost();
  await openHome(client, page);
  await expect.poll(messages).toEqual([]);
  expect(await posted()).toBe(4);
  await openHome(client, page);
  await expect
    .poll(() => page.evaluate(() => performance.getEntriesByName('startup_idle_services_ready').length))
    .toBe(1);
  expect(await posted()).toBe(4);
});

test('a start and its pages can be read in the browser, and at the service where the settings name it', async ({
  client,
  page,
  phone,
  service,
}) => {
  await client.stopHost();
  await writeFile(join(client.data, 'settings.json'), JSON.stringify({ monitoring: client.service }));
  await client.startHost();
  await service.rule({ path: '/price_plan/list', damaged: true, times: 1 });
  await openHome(client, page);
  await phone.open('/setting');
  const measured = () =>
    page.evaluate(() =>
      Object.fromEntries(performance.getEntriesByType('measure').map((one) => [one.name, one.duration])),
    );
  const expected = [
    ...['widgets_ready', 'before_run_app', 'first_frame', 'home_init', 'home_first_screen', 'home_idle'].map(
      (phase) => `startup_${phase}`,
    ),
    'startup_idle_services_ready',
    'app_launch_time',
    ...['home', '/setting'].flatMap((name) => [`${name}_first_frame`, `${name}_interactive`]),
  ];
  await expect.poll(async () => Object.keys(await measured())).toEqual(expect.arrayContaining(expected));
  const { startup_first_frame: first, startup_home_first_screen: home } = await measured();
  expect(first).toBeGreaterThan(0);
  expect(home).toBeGreaterThan(first!);

  // A full batch goes at once.
  const posted = async () => {
    const requests = await service.requests('/api/monitoring/performance');
    return requests.flatMap(({ params }) =>
      (params as { metrics: { name: string; extra?: { url?: string } }[] }).metrics.map(
        ({ name, extra }) => extra?.url ?? name,
      ),
    );
  };
  // Also what was asked for while the client started, and the answer that could not be read then.
  const isWhole = (names: string[]) => [...expected, '/config', '/ad/list'].every((name) => names.includes(name));
  while (!isWhole(await posted())) {
    await phone.open('/setting');
    await phone.back();
  }
  await expect.poll(async () => (await service.requests('/api/monitoring/crash')).length).toBe(1);
});
