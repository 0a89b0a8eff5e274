import { randomUUID } from 'node:crypto';
import { decryptText, encryptText } from '../wire/cipher';

interface CallResult {
  code: number;
  error: string;
  // Tests read answers as they came.
  // biome-ignore lint/suspicious/noExplicitAny: an answer may hold anything
  data: any;
  // biome-ignore lint/suspicious/noExplicitAny: some answers have keys beside data
  [more: string]: any;
}

/** A device that speaks the protocol, without the client. */
export function device(address: string, more: Record<string, string> = {}) {
  const identity = {
    user_guid: randomUUID(),
    device_id: randomUUID().replaceAll('-', ''),
    tid: '0',
    agent: '0',
    platform_type: 'android',
    ...more,
  };
  const headers = (id: string) => ({
    'request-id': id,
    'request-key': identity.device_id.slice(0, 16),
    device: encryptText(JSON.stringify(identity), id),
  });

  async function call(path: string, params: object = {}): Promise<CallResult> {
    const id = randomUUID().replaceAll('-', '').slice(0, 16);
    const reply = await fetch(address + path, {
      method: 'POST',
      headers: { ...headers(id), 'content-type': 'application/json' },
      body: JSON.stringify({ s: encryptText(JSON.stringify(params), id) }),
    });
    return JSON.parse(decryptText(((await reply.json()) as { s: string }).s, reply.headers.get('response-id') ?? ''));
  }

  /** Posts a body as it is, as uploads do. */
  async function send(
    path: string,
    body: string | Uint8Array<ArrayBuffer> | FormData,
    extra: Record<string, string> = {},
  ): Promise<CallResult> {
    const reply = await fetch(address + path, {
      method: 'POST',
      headers: { ...headers(randomUUID().slice(0, 16)), ...extra },
      body,
    });
    return JSON.parse(decryptText(((await reply.json()) as { s: string }).s, reply.headers.get('response-id') ?? ''));
  }

  return { identity, headers, call, send };
}
