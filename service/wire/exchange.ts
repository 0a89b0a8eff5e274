import type { IncomingMessage, ServerResponse } from 'node:http';
import { type Call, envelope, type Handler, Params, readDevice, Whole } from '../call';
import { Refusal } from '../refusal';
import type { Device } from '../world/people/device';
import type { World } from '../world/world';
import { header, isRecord, readBody } from './body';
import { decryptText, encryptText, newResponseId } from './cipher';
import type { Rule, SeenRequest, TakenRule } from './control';
import { shrunk, stretched } from './stretch';

const BODY_LIMIT = 24 << 20;

interface Sealed {
  id: string;
  body: string;
}

const keptSeals = new WeakMap<object, Sealed>();

/** Encrypts an answer under an id of its own. What is frozen never changes and is encrypted once. */
function seal(answer: object): Sealed {
  const kept = keptSeals.get(answer);
  if (kept) return kept;
  const id = newResponseId();
  const whole = answer instanceof Whole ? answer.body : envelope(answer);
  const sealed = { id, body: JSON.stringify({ s: encryptText(JSON.stringify(whole), id) }) };
  if (Object.isFrozen(answer)) keptSeals.set(answer, sealed);
  return sealed;
}

function sendSealed(response: ServerResponse, answer: object, rule?: Rule, texts: string[] = []): void {
  const { id, body } = seal(answer);
  // Damaged where it hurts most: still JSON, still Base64, no longer what was encrypted.
  const sent = rule?.damaged ? body.replace(/^(\{"s":")(.{16})/, '$1AAAAAAAAAAAAAAAA') : body;
  response.writeHead(rule?.status ?? 200, {
    'content-type': 'application/json; charset=utf-8',
    'content-length': Buffer.byteLength(sent),
    ...(rule?.withoutResponseId ? {} : { 'response-id': id }),
    ...(texts.length > 0 && { 'text-messages': texts.map(encodeURIComponent).join() }),
  });
  response.end(sent);
}

const refused = (code: number, error: unknown, data: unknown = {}) => new Whole({ code, data, error });

/** The device payload of a request, or an empty one when it cannot be read. */
export function deviceOf(request: IncomingMessage): Device {
  try {
    return readDevice(JSON.parse(decryptText(header(request, 'device'), header(request, 'request-id'))));
  } catch {
    return readDevice({});
  }
}

/** The answer that a rule puts in place of the real one, which then never runs. */
function ruledAnswer(rule: Rule | undefined): object | undefined {
  if (!rule) return undefined;
  const { code, error, data, status } = rule;
  if (code === undefined && error === undefined && data === undefined && status === undefined) return undefined;
  const failed = error !== undefined || status !== undefined;
  return refused(code ?? (failed ? -1 : 1), error ?? '', data ?? {});
}

/** A refusal becomes the answer, anything unforeseen a plain server fault. */
async function run(path: string, work: () => object | Promise<object>): Promise<object> {
  try {
    return await work();
  } catch (error) {
    if (error instanceof Refusal) return refused(error.code, error.message, error.data);
    // Whoever hangs up in the middle is no fault of the service.
    if (!isRecord(error) || error.code !== 'ECONNRESET') console.error(`${path}:`, error);
    return refused(900, '服务器繁忙，请稍后重试');
  }
}

function stretchedAnswer(answer: object): object {
  const { data, ...rest } = JSON.parse(JSON.stringify(answer instanceof Whole ? answer.body : envelope(answer)));
  return new Whole({ ...rest, data: stretched(data) });
}

interface Surroundings {
  path: string;
  world: World;
  address: string;
  rule: TakenRule | undefined;
  seen: SeenRequest;
  /** Writes down what must not be forgotten once it has been answered. */
  save?: () => Promise<void>;
}

function makeCall(params: Params, device: Device, { path, world, address }: Surroundings): Call {
  return {
    path,
    params,
    device,
    world,
    address,
    now: Date.now() + world.clockAhead,
    texts: [],
    get account() {
      return world.accountOf(device);
    },
  };
}

/** Reads an encrypted request, runs its handler and sends the encrypted answer. */
export async function exchange(
  request: IncomingMessage,
  response: ServerResponse,
  handler: Handler,
  around: Surroundings,
): Promise<void> {
  const { path, rule, seen } = around;
  const body = await readBody(request, BODY_LIMIT);
  await rule?.late;
  let params: unknown;
  try {
    params = JSON.parse(decryptText(JSON.parse(body.toString()).s, header(request, 'request-id')));
  } catch {
    params = undefined;
  }
  if (!isRecord(params)) {
    response.writeHead(400, { 'content-type': 'application/json' }).end('{"error":"unreadable request"}');
    return;
  }
  const device = deviceOf(request);
  Object.assign(seen, { params, device });
  const asked = rule?.stretch ? (shrunk(params) as Record<string, unknown>) : params;
  const call = makeCall(new Params(asked), device, around);
  const answer = ruledAnswer(rule) ?? (await run(path, () => handler(call)));
  await around.save?.();
  sendSealed(response, rule?.stretch ? stretchedAnswer(answer) : answer, rule, call.texts);
}

/** As above for requests whose body is a file: only the answer is encrypted. */
export async function receive(
  request: IncomingMessage,
  response: ServerResponse,
  upload: (call: Call, request: IncomingMessage) => Promise<object>,
  around: Surroundings,
): Promise<void> {
  const device = deviceOf(request);
  around.seen.device = device;
  const call = makeCall(new Params({}), device, around);
  const answer =
    ruledAnswer(around.rule) ??
    (await run(around.path, () => {
      // Strangers are refused before their file is read.
      void call.account;
      return upload(call, request);
    }));
  request.resume();
  sendSealed(response, answer, around.rule);
}
