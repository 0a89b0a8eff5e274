import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { Environment, ServerConfig } from '@/core/globals/server_config';
import { discoverySettings, EnvConfigService } from '@/core/services/env_config_service';
import { defaultSettings } from '@/platform/contract/settings';
import { host } from '@/platform/host';
import { encryptWithPair } from '../../../service/wire/cipher';
import { type InProcess, startInProcess } from '../../../tests/support/in_process';
import { DnsResolve } from './dns_resolve';
import { buildServerBaseUrl, fastSelectServer } from './server_selection';

let client: InProcess;
const servers: Server[] = [];
beforeAll(async () => {
  client = await startInProcess();
});
afterAll(() => client.close());
beforeEach(async () => {
  ServerConfig.currentEnv = Environment.production;
  client.configure({});
  await host.preferences.remove('startup_last_server', 'startup_server_cache_time', 'app_environment');
});
afterEach(() => {
  for (const server of servers.splice(0)) server.close().closeAllConnections();
});

/** A server of its own; gives host and port. */
async function serve(listener: RequestListener): Promise<string> {
  const server = createServer(listener);
  servers.push(server);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return `127.0.0.1:${(server.address() as AddressInfo).port}`;
}
const silent: RequestListener = () => {};
const says =
  (body: string, status = 200): RequestListener =>
  (_, reply) =>
    reply.writeHead(status, { 'content-type': 'application/json' }).end(body);
const record = (text: string) => JSON.stringify({ Answer: [{ data: `"${text}"` }] });

/** A resolver for names that each announce one server. */
const announces =
  (names: Record<string, string>): RequestListener =>
  (request, reply) => {
    const name = new URL(request.url!, 'http://resolver').searchParams.get('name')!;
    const { key, iv } = defaultSettings.discovery;
    reply.end(record(encryptWithPair(names[name]!, key, iv)));
  };
const resolvers = (...names: string[]) => names.map((name) => `http://${name}/dns-query`);
const remember = async (server: string, age = 0) => {
  await host.preferences.set('startup_last_server', server);
  await host.preferences.set('startup_server_cache_time', String(Date.now() - age));
  await host.preferences.set('startup_server_settings', discoverySettings());
};

describe('a name lookup', () => {
  const good = record('found');
  it.each<[string, RequestListener[], string]>([
    ['takes the first answer', [says(good), says(record('late'))], 'found'],
    ['passes a resolver without an answer', [says('{"Answer":[{},{"data":"\\"x\\""}]}'), says(good)], 'found'],
    ['passes a resolver that speaks no JSON', [says('sorry'), says(good)], 'found'],
    ['does not wait for a silent resolver', [silent, says(good)], 'found'],
    ['joins the texts of one record', [says('{"Answer":[{"data":"\\"a\\" \\"b\\""}]}')], 'a b'],
    ['ends empty when nobody knows', [says('{}', 500), says('{"Answer":[]}')], ''],
  ])('%s', async (_, listeners, text) => {
    client.configure({ discovery: { resolvers: resolvers(...(await Promise.all(listeners.map(serve)))) } });
    const started = performance.now();
    expect(await DnsResolve.QueryTxt('any.name')).toBe(text);
    expect(performance.now() - started).toBeLessThan(2_500);
  });
});

describe('the choice of a server', () => {
  const well = says('{}');

  it('finds the service as in production, past a silent resolver', async () => {
    const dead = await serve(silent);
    client.configure({ discovery: { resolvers: [...resolvers(dead), `${client.service}/dns-query`] } });
    const stages: string[] = [];
    expect(await fastSelectServer((name) => stages.push(name))).toBe(client.service.slice('http://'.length));
    expect(stages).toEqual([
      'server_select_start',
      'dns_resolve_start',
      'dns_resolve_done',
      'server_test_start',
      'server_test_done',
    ]);
  });

  it('takes the fastest that is well, and that one again at the next start', async () => {
    const slow = await serve((_, reply) => setTimeout(() => reply.end(), 600));
    const fast = await serve(well);
    const names = { ill: await serve(says('{}', 404)), silent: await serve(silent), slow, fast };
    client.configure({
      discovery: { production: Object.keys(names), resolvers: resolvers(await serve(announces(names))) },
    });
    expect(await fastSelectServer()).toBe(fast);
    // Nobody is asked for it.
    for (const server of servers.splice(-1)) server.close().closeAllConnections();
    expect(await fastSelectServer()).toBe(fast);
    // Other settings mean another service, however well this one is.
    client.configure({ discovery: { resolvers: [] } });
    expect(await fastSelectServer()).toBeNull();
  });

  it('keeps a slow remembered server while discovery has found nothing better', async () => {
    const slow = await serve((_, reply) => setTimeout(() => reply.end(), 1_700));
    client.configure({ discovery: { resolvers: resolvers(await serve(silent)) } });
    await remember(slow);
    expect(await fastSelectServer()).toBe(slow);
  });

  it('does not wait for a remembered server that accepts and stays silent', async () => {
    await remember(await serve(silent));
    const started = performance.now();
    expect(await fastSelectServer()).toBe(client.service.slice('http://'.length));
    expect(performance.now() - started).toBeLessThan(6_000);
  });

  it.each([
    ['one that is no longer well', 0, says('{}', 404)],
    ['one from more than half an hour ago', 30 * 60_000 + 1_000, well],
  ])('looks for another in place of %s', async (_, age, listener) => {
    await remember(await serve(listener), age);
    expect(await fastSelectServer()).toBe(client.service.slice('http://'.length));
  });

  it('ends at once when every server is ill', async () => {
    const ill = await serve(says('{}', 404));
    client.configure({ discovery: { resolvers: resolvers(await serve(announces({ 'api.lumacast.test': ill }))) } });
    expect(await fastSelectServer()).toBeNull();
  });

  it('goes straight to a typed server, and to no other', async () => {
    expect(await EnvConfigService.switchToLocalIp(`${client.service}/`)).toBe(true);
    expect(await fastSelectServer()).toBe(client.service);
    await EnvConfigService.switchToLocalIp(`http://${await serve(says('{}', 404))}`);
    expect(await fastSelectServer()).toBeNull();
  });
});

it.each([
  ['api.example/', Environment.production, 'https://api.example'],
  ['10.api.example', Environment.production, 'https://10.api.example'],
  ['api.example', Environment.test, 'http://api.example'],
  ['192.168.1.5:8080', Environment.production, 'http://192.168.1.5:8080'],
  ['localhost:80', Environment.production, 'http://localhost:80'],
  [' https://api.example// ', Environment.test, 'https://api.example'],
])('reaches %s in environment %i at %s', (server, environment, address) => {
  ServerConfig.currentEnv = environment;
  expect(buildServerBaseUrl(server)).toBe(address);
});
