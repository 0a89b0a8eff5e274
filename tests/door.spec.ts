/*
 * Tests who may talk to the host and how a page gets through its absence. One set of tries, for a
 * picture, a script, a fetch and a socket, runs in the client's own page and then in pages of
 * another server. The later tests kill and start the host under an open page, or open a second
 * window that takes the phone over.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileAddress } from '@/platform/contract/files';
import { atHome, expect, test } from './support/client';

test('a page of another port or site can neither call the host nor read its files', async ({
  client,
  page,
  context,
}) => {
  await client.openHome(page);
  const host = new URL(page.url()).host;
  const picture = fileAddress('/documents/picture.svg');
  const svg = '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>';
  // The picture is put there by the client itself, so that a later refusal can't come from a
  // missing file.
  await page.evaluate(([address, body]) => fetch(address, { method: 'PUT', body }), [picture, svg] as const);

  // This function is sent to the page as text and runs there. It can use only its arguments and
  // what a browser has, nothing else from this file.
  const tries = async ([host, picture]: readonly [string, string]) => {
    const outcome = (element: HTMLElement) =>
      new Promise<string>((resolve) => {
        element.onload = () => resolve('loaded');
        element.onerror = () => resolve('refused');
        document.body.append(element);
      });
    const url = `http://${host}${picture}`;
    const socket = new WebSocket(`ws://${host}/_host/link`);
    const link = new Promise((resolve) => {
      socket.onopen = () => resolve('open');
      socket.onerror = () => resolve('refused');
    });
    return {
      picture: await outcome(Object.assign(new Image(), { src: url })),
      script: await outcome(Object.assign(document.createElement('script'), { src: `http://${host}/_host/file/a.js` })),
      read: await fetch(url, { credentials: 'include' }).then(
        () => 'read',
        () => 'refused',
      ),
      link: await link,
    };
  };
  // The same tries must succeed at home, or being refused elsewhere would prove nothing.
  expect(await page.evaluate(tries, [host, picture] as const)).toMatchObject({ picture: 'loaded', link: 'open' });

  const other = createServer((_, response) => response.setHeader('content-type', 'text/html').end('<body>'));
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => other.listen(0, '127.0.0.1', resolve));
  const { port } = other.address() as AddressInfo;
  const refused = { picture: 'refused', script: 'refused', read: 'refused', link: 'refused' };
  // Cookies don't tell ports apart, and the stranger shares the client's browser context, so under
  // the host's own name its requests may carry the client's cookies. Both names are tried, since a
  // browser takes them for different sites.
  for (const name of ['127.0.0.1', 'localhost']) {
    const stranger = await context.newPage();
    await stranger.goto(`http://${name}:${port}`);
    expect(await stranger.evaluate(tries, [host, picture] as const), name).toEqual(refused);
  }
  other.close();
});

test('a page left open finds a killed host again', async ({ client, page, phone, service }) => {
  await client.openHome(page);
  await page.evaluate(() => document.body.setAttribute('data-same-page', ''));
  // Twice, because finding the host again must not work only once. The mark on the body would be
  // lost in a reload, so it proves that the page stayed the same.
  for (let round = 0; round < 2; round += 1) {
    await client.stopHost();
    await client.startHost();
  }
  await service.clearRequests();
  await phone.open('/msg');
  await expect.poll(async () => (await service.requests()).length).toBeGreaterThan(0);
  await expect(page.locator('body[data-same-page]')).toHaveCount(1);
});

test('a page that was reloaded while the host was away comes when it is reloaded again', async ({ client, page }) => {
  await client.openHome(page);
  await client.stopHost();
  await expect(page.reload()).rejects.toThrow('ERR_CONNECTION_REFUSED');
  await client.startHost();
  // As the button of the browser's own page does, unless that page has already begun to by itself.
  await page.evaluate(() => void setTimeout(() => location.reload())).catch(() => {});
  await atHome(page);
});

test('the window opened last has the phone, in whatever browser, and the one before can take it back', async ({
  browser,
  client,
  page,
}) => {
  await client.openHome(page);
  // A new context shares no cookies or storage with the first, just like another browser.
  const second = await (await browser.newContext()).newPage();
  await client.openHome(second);
  await expect(page.getByText('云帆已在另一个窗口打开')).toBeVisible();
  await page.getByRole('button', { name: '在这里继续' }).click();
  await atHome(page);
  // Taking the phone back must in turn shut out the second window, so that one of them has it at a
  // time.
  await expect(second.getByText('云帆已在另一个窗口打开')).toBeVisible();
});
