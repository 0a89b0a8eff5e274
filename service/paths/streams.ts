/*
 * Holds responses open and writes them piece by piece, as a chat reply in chunks or as the news of
 * one ticket. Both streams read their parameters and check the account first, while a refusal can
 * still carry its own status, and only then send the head. After that, everything travels as
 * frames on the open response.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { setTimeout as wait } from 'node:timers/promises';
import { Params } from '../call';
import { header, isRecord, readBody } from '../wire/body';
import { deviceOf } from '../wire/exchange';
import type { TicketMessage } from '../world/people/tickets';
import { replyTo } from '../world/works/companion_replies';
import type { World } from '../world/world';

type Stream = (request: IncomingMessage, response: ServerResponse, world: World) => Promise<void>;

const HEARTBEAT = 20_000;
const CHUNK_DELAY = 45;

/**
 * Base64 never contains a bar, so the bar marks the end of a frame without doubt. An empty object
 * becomes "e30=|".
 */
const frame = (value: unknown) => `${Buffer.from(JSON.stringify(value)).toString('base64')}|`;

async function readParams(request: IncomingMessage): Promise<Params> {
  try {
    const value: unknown = JSON.parse((await readBody(request, 1 << 20)).toString());
    // Valid JSON that is no object, such as a number, counts as no parameters.
    return new Params(isRecord(value) ? value : {});
  } catch (error) {
    // Only malformed JSON is forgiven; other failures, such as those of reading the body, go on to
    // the caller.
    if (error instanceof SyntaxError) return new Params({});
    throw error;
  }
}

const fail = (response: ServerResponse, status: number, error: string) => {
  response.writeHead(status, { 'content-type': 'application/json' }).end(JSON.stringify({ error }));
};

/**
 * Once the head is out the status is fixed at 200, so each check that answers through `fail` has
 * to come before this.
 */
const start = (response: ServerResponse) => {
  response.writeHead(200, { 'content-type': 'text/plain', 'cache-control': 'no-cache' });
  response.flushHeaders();
};

/** A companion answers a few characters at a time. */
async function chat(request: IncomingMessage, response: ServerResponse, world: World): Promise<void> {
  const params = await readParams(request);
  const account = world.accounts.get(header(request, 'guid'));
  if (!account || account.banned) return fail(response, 401, '请先登录');
  if (!world.companions.access(account, Date.now()).has_access) return fail(response, 402, '请先开通AI聊天权益');
  const text = params.text('message').slice(0, 2000);
  const companion = world.companions.find(params.int('role_id'), account);
  start(response);
  // The head has been sent by now, so these errors go out as a frame.
  if (!companion || text === '') {
    response.end(frame({ type: 'error', message: companion ? '说点什么吧' : '角色不存在' }));
    return;
  }
  const session = world.companions.openSession(params.text('session_id'), account, companion);
  // The user's words enter the session before `replyTo` reads its messages.
  world.companions.say(session, 'user', text);
  response.write(frame({ type: 'init', session_id: session.id }));
  const reply = replyTo(companion, session.messages);
  let said = '';
  // The flags let a piece include line breaks and keep characters outside the basic plane whole.
  // Seven characters make pieces of 3, 3 and 1; an empty reply matches nothing and gives no
  // pieces.
  for (const piece of reply.match(/.{1,3}/gsu) ?? []) {
    await wait(CHUNK_DELAY);
    // When the client leaves, the loop stops, and the session keeps only what was said so far.
    if (response.destroyed) break;
    said += piece;
    response.write(frame({ type: 'chunk', content: piece }));
  }
  if (said !== '') world.companions.say(session, 'assistant', said);
  response.end(frame({ type: 'done' }));
}

/** Stays open and tells every new message of one ticket. */
async function followTicket(request: IncomingMessage, response: ServerResponse, world: World): Promise<void> {
  const params = await readParams(request);
  const account = world.accounts.get(deviceOf(request).user_guid);
  const ticket = world.tickets.find(params.int('ticket_id'));
  // A missing ticket and someone else's get the same answer.
  if (!account || ticket?.owner !== account) return fail(response, 403, '工单不存在');
  start(response);
  const tell = (message: TicketMessage) => response.write(frame({ cmd: 'ticket_message', message }));
  // Empty frames keep a quiet connection in use, one every 20 seconds.
  const beat = setInterval(() => response.write(frame({})), HEARTBEAT);
  response.write(frame({}));
  world.tickets.news.on(String(ticket.id), tell);
  // Without this the timer and the listener would outlive the connection. `off` needs the very
  // function given to `on`, hence the named `tell`.
  response.once('close', () => {
    clearInterval(beat);
    world.tickets.news.off(String(ticket.id), tell);
  });
}

/** Plain requests with an answer that arrives bit by bit. */
export const streams: Record<string, Stream> = { '/ai/chat': chat, '/im/ticket_chat_join': followTicket };
