/*
 * Runs both kinds of chat against a mocked HTTP client that plays scripted replies. The listeners
 * write what they hear into one list, so the tests check the order as well as the content. Fake
 * timers let the waits between connections pass without real time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AESUtils } from '@/core/foundation/aes_utils';
import { Application } from '@/core/foundation/event_bus';
import { CancelAIChatEvent, CancelIMEvent } from '@/core/foundation/events';
import { PlatformFailure } from '@/platform/contract/failure';
import type { Host } from '@/platform/contract/host';
import type { HttpClient } from '@/platform/contract/http';
import { composeSettings } from '@/platform/contract/settings';
import { installHost } from '@/platform/host';
import { installSettings } from '@/platform/settings';
import { ChatStreamService } from './chat_stream_service';

/**
 * Builds a frame as the service reads it: JSON, then Base64, then the closing bar. An empty object
 * becomes "e30=|".
 */
const frame = (value: unknown) => `${Buffer.from(JSON.stringify(value)).toString('base64')}|`;
const bytes = (text: string) => new TextEncoder().encode(text);
const request = vi.fn<HttpClient['request']>();

/** A reply that sends these pieces and then ends, fails, or stays open until it is cancelled. */
const reply =
  (status: number, pieces: string[], end?: 'open' | PlatformFailure): HttpClient['request'] =>
  async (_, { signal, onHead, onChunk } = {}) => {
    // The status has to come before the pieces, because it decides whether they are read as frames
    // or as the text of a refusal.
    onHead?.(status, {});
    for (const piece of pieces) onChunk?.(bytes(piece));
    if (end instanceof PlatformFailure) throw end;
    if (end === 'open')
      await new Promise((_, reject) => {
        const stop = () => reject(new PlatformFailure('cancelled', String(signal?.reason)));
        // The service may cancel while it is still being given a piece, as it does after a "done"
        // frame. The abort event is then already over, and without this check the reply would
        // never end.
        if (signal?.aborted) stop();
        else signal?.addEventListener('abort', stop);
      });
    return { status, headers: {}, length: 0 };
  };

beforeEach(() => {
  vi.useFakeTimers();
  // Drops replies left from the test before and sets the call count back to zero.
  request.mockReset();
  installSettings(composeSettings({}, 'http://127.0.0.1:1'));
  // The engine's ciphers keep to no clock of ours.
  vi.spyOn(AESUtils, 'encryptData').mockResolvedValue('');
  installHost({ http: { request } } as unknown as Host);
});
afterEach(() => vi.useRealTimers());

async function ask(answer: HttpClient['request']) {
  const heard: unknown[] = [];
  request.mockImplementationOnce(answer);
  const running = ChatStreamService.joinAIChat(
    { roleId: 3, sessionId: '', message: '你好' },
    {
      onFrame: (each) => heard.push(each.content ?? each.type),
      onDone: () => heard.push('(done)'),
      onError: (reason) => heard.push(`(error: ${reason})`),
      onAccessDenied: ({ error }) => heard.push(`(denied: ${error})`),
    },
  );
  // `running` is wrapped in an object on purpose: returned bare, it would be awaited together with
  // `ask`, and a test could not cancel an open reply.
  return { heard, running };
}

const [init, one, two, done] = [
  frame({ type: 'init', session_id: 's' }),
  frame({ type: 'chunk', content: '你' }),
  frame({ type: 'chunk', content: '好' }),
  frame({ type: 'done' }),
];

// In the first row the doubled bar makes an empty frame, which is skipped. Text without a closing
// bar, such as "half a fra", is never delivered, and unreadable frames are passed over without
// ending the answer. After "done", a failed connection still counts as a complete answer.
it.each([
  [
    'frames cut anywhere',
    reply(200, [init.slice(0, 7), `${init.slice(7)}|${one}${two.slice(0, 3)}`, two.slice(3), done]),
    ['init', '你', '好', 'done', '(done)'],
  ],
  [
    'a connection that breaks after the last word',
    reply(200, [one, done], new PlatformFailure('connection', 'reset')),
    ['你', 'done', '(done)'],
  ],
  ['a connection that stays open after the last word', reply(200, [one, done], 'open'), ['你', 'done', '(done)']],
  ['an end without a last word', reply(200, [one, 'half a fra']), ['你', '(done)']],
  ['frames that cannot be read', reply(200, ['%%|', frame([1]), one]), ['你', '(done)']],
  ['a broken answer', reply(200, [one], new PlatformFailure('connection', 'reset')), ['你', '(error: reset)']],
  ['silence', reply(200, [one], new PlatformFailure('receive_timeout', 'slow')), ['你', '(error: 响应超时)']],
  ['a refusal in pieces', reply(402, ['{"error":"请先', '开通"}']), ['(denied: 请先开通)']],
  ['a refusal that says nothing', reply(402, []), ['(error: 请求失败)']],
  ['another status', reply(500, ['{"error":"x"}']), ['(error: 请求失败)']],
])('hears a companion through %s', async (_, answer, expected) => {
  const { heard, running } = await ask(answer);
  await running;
  expect(heard).toEqual(expected);
});

it('a cancelled answer ends at once', async () => {
  const { heard, running } = await ask(reply(200, [one], 'open'));
  // The first piece has been heard by now, since the mocked reply delivers it synchronously. The
  // reason given to the abort comes back as the error text.
  Application.eventBus.fire(new CancelAIChatEvent());
  await running;
  expect(heard).toEqual(['你', '(error: 已取消)']);
});

it('follows a ticket through lost connections and tells of each new one', async () => {
  const heard: string[] = [];
  request
    .mockImplementationOnce(reply(200, [frame({}), frame({ cmd: 'a' })]))
    .mockImplementationOnce(reply(502, ['nothing here|']))
    .mockImplementation(reply(200, [frame({ cmd: 'b' })], 'open'));
  const running = ChatStreamService.joinTicketChat(9, {
    onMessage: (text) => heard.push(text),
    onConnected: () => heard.push('connected'),
  });
  // The first connection ends at once, and the wait after it is 2 seconds.
  await vi.advanceTimersByTimeAsync(2000);
  expect(request).toHaveBeenCalledTimes(2);
  // The 502 brought no data that counts, so the attempts go on to 2 and the wait to 4 seconds. The
  // third connection then opens.
  await vi.advanceTimersByTimeAsync(4000);
  // Neither the empty object nor the body of the 502 reaches the listener, and the 502 does not
  // count as connected.
  expect(heard).toEqual(['connected', '{"cmd":"a"}', 'connected', '{"cmd":"b"}']);
  // The last reply stays open, so `running` settles only through this event.
  Application.eventBus.fire(new CancelIMEvent());
  await running;
});

it('gives a ticket up after twenty attempts without a word, or when told while it waits', async () => {
  request.mockRejectedValue(new PlatformFailure('connection', 'refused'));
  const nobody = { onMessage: () => {}, onConnected: () => {} };
  const running = ChatStreamService.joinTicketChat(9, nobody);
  // Nineteen waits lie between twenty attempts: 2 + 4 + 8 seconds, then sixteen of 15 seconds, 254
  // in all.
  await vi.advanceTimersByTimeAsync(254_000);
  await running;
  expect(request).toHaveBeenCalledTimes(20);

  const second = ChatStreamService.joinTicketChat(9, nobody);
  await vi.advanceTimersByTimeAsync(1000);
  // Falls into the 2-second wait after the first attempt and ends it early, so just one request is
  // added to the twenty.
  Application.eventBus.fire(new CancelIMEvent());
  await second;
  expect(request).toHaveBeenCalledTimes(21);
});
