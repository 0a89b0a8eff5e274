import type { IncomingMessage, ServerResponse } from 'node:http';
import { type Call, type Device, envelope, type Handler, Params, Refusal, readDevice, Whole } from '../call';
import type { World } from '../world/world';
import { header, isRecord, readBody } from './body';
import { decryptText, encryptText, newResponseId } from './cipher';
import type { Rule, SeenRequest } from './control';

const BODY_LIMIT = 24 << 20;

export interface Sealed {
  id: string;
  body: string;
}

const keptSeals = new WeakMap<object, Sealed>();

/** Encrypts an answer under an id of its own. What is frozen is encrypted once. */
export function seal(answer: object): Sealed {
  const kept = keptSeals.get(answer);
  if (kept) return kept;
  const id = newResponseId();
  const whole = answer instanceof Whole ? answer.body : envelope(answer);
  const sealed = { id, body: JSON.stringify({ s: encryptText(JSON.stringify(whole), id) }) };
  if (Object.isFrozen(answer)) keptSeals.set(answer, sealed);
  return sealed;
}

export function sendSealed(response: ServerResponse, answer: object, rule?: Rule): void {
  const { id, body } = seal(answer);
  // Damaged where it hurts most: still JSON, still Base64, no longer what was encrypted.
  const sent = rule?.damaged ? body.replace(/^(\{"s":")(.{16})/, '$1AAAAAAAAAAAAAAAA') : body;
  response.writeHead(rule?.status ?? 200, {
    'content-type': 'application/json; charset=utf-8',
    'content-length': Buffer.byteLength(sent),
    ...(rule?.withoutResponseId ? {} : { 'response-id': id }),
  });
  response.end(sent);
}

export const refused = (code: number, error: string, data: unknown = {}) => new Whole({ code, data, error });

/** The device payload of a request, or an empty one when it cannot be read. */
export function deviceOf(request: IncomingMessage): Device {
  const text = header(request, 'device');
  if (text === '') return readDevice({});
  try {
    return readDevice(JSON.parse(decryptText(text, header(request, 'request-id'))));
  } catch {
    return readDevice({});
  }
}

export function makeCall(path: string, params: Params, device: Device, world: World, address: string): Call {
  return {
    path,
    params,
    device,
    world,
    address,
    now: Date.now(),
    get account() {
      return world.accountOf(device);
    },
  };
}

/** Runs a handler; a refusal becomes its answer, anything unforeseen a plain server fault. */
export async function answerOf(handler: Handler, call: Call): Promise<object> {
  try {
    return await handler(call);
  } catch (error) {
    if (error instanceof Refusal) return refused(error.code, error.message, error.data);
    console.error(`${call.path}:`, error);
    return refused(-500, '服务器开小差了，请稍后再试');
  }
}

/** The answer that a rule puts in place of the real one, which then never runs. */
export function ruledAnswer(rule: Rule | undefined): object | undefined {
  if (!rule) return undefined;
  const { code, error, data, status } = rule;
  if (code === undefined && error === undefined && data === undefined && status === undefined) return undefined;
  const failed = error !== undefined || status !== undefined;
  return refused(code ?? (failed ? -1 : 1), error ?? '', data ?? {});
}

export async function exchange(
  request: IncomingMessage,
  response: ServerResponse,
  handler: Handler,
  surroundings: { path: string; world: World; address: string; rule?: Rule; seen: SeenRequest },
): Promise<void> {
  const { path, world, address, rule, seen } = surroundings;
  const id = header(request, 'request-id');
  const body = await readBody(request, BODY_LIMIT);
  let params: unknown;
  try {
    params = JSON.parse(decryptText(JSON.parse(body.toString()).s, id));
  } catch {
    params = undefined;
  }
  if (id === '' || !isRecord(params)) {
    response.writeHead(400, { 'content-type': 'application/json' }).end('{"error":"unreadable request"}');
    return;
  }
  const device = deviceOf(request);
  seen.params = params;
  seen.device = device;
  const answer =
    ruledAnswer(rule) ?? (await answerOf(handler, makeCall(path, new Params(params), device, world, address)));
  sendSealed(response, answer, rule);
}
