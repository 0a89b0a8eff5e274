import type { ServerResponse } from 'node:http';
import type { ServiceSettings } from '../settings';
import { encryptWithPair } from './cipher';

const TXT = 16;

/** Answers as a DNS-over-HTTPS resolver does: the record of any name leads to this very service. */
export function answerDnsQuery(response: ServerResponse, query: URLSearchParams, host: string, keys: ServiceSettings) {
  const name = query.get('name') ?? '';
  const found = query.get('type') === String(TXT) && name !== '';
  const data = `"${encryptWithPair(host, keys.discoveryKey, keys.discoveryIv)}"`;
  const answer = found
    ? { Status: 0, Question: [{ name, type: TXT }], Answer: [{ name, type: TXT, TTL: 60, data }] }
    : { Status: 3, Question: [{ name, type: TXT }] };
  response.writeHead(200, { 'content-type': 'application/json' }).end(JSON.stringify(answer));
}
