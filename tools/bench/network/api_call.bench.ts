/*
 * Times a POST through the client's request layer against a plain `fetch` to the same service,
 * with answers of like length. Afterwards the service's record has to show the parameters that
 * went in.
 */
import { expect } from '@playwright/test';
import { bench } from '../bench';
import type { Bench } from './client';

declare global {
  interface Window {
    bench: Bench;
  }
}

bench('an API call through the request layer', async ({ service, openPage, compare }) => {
  const page = await openPage('network/client.html');
  // Encrypted and in Base64, the first answer is as long as the second.
  await service.rule({ path: '/video/list', data: { text: 'x'.repeat(6000) } });
  // Base64 makes four characters of three bytes, so 6000 grow to 8000.
  await service.rule({ path: '/plain', status: 200, error: 'x'.repeat(8000) });
  const url = `${service.address}/plain`;
  const body = JSON.stringify({ s: 'x'.repeat(100) });
  await compare({
    turns: 100,
    baseline: () => page.evaluate(([url, body]) => window.bench.bareCall(url, body), [url, body] as const),
    subject: () => page.evaluate(() => window.bench.call('/video/list', { page: 1 })),
  });
  const [seen] = await service.requests('/video/list');
  expect(seen?.params).toMatchObject({ page: 1 });
});
