/*
 * Checks that the controller brings the first page, sent messages and the live stream together
 * without losing or doubling a message, also after a failed load or a second visit. Spies stand in
 * for repository, stream and API, and `doOnce` is mocked to go straight to
 * `TicketRepository.sendMessage`, so a test steers sending through that one spy. The last test
 * restores the spies first, because it needs the real `fetchChatMessages` on top of a made-up API
 * answer.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { OtherAPI } from '@/core/services/api/api_other';
import { ChatStreamService } from '@/core/services/chat_stream_service';
import { TicketRepository } from '@/data/repositories/ticket_repository';
import { DomainResult } from '@/domain/domain_result';
import { ServiceTicket, TicketMessage } from '@/domain/models/ticket';
import { createPhone } from '@/platform/page/phone';
import { installPhone } from '@/platform/phone';
import { TicketChatController } from './ticket_chat_controller';

// Every send ends as done, with whatever `sendMessage` returns as its answer. `vi.mock` is hoisted
// above the imports, so `TicketRepository` may be touched only inside the function, when it is
// called.
vi.mock('@/shared/once/once', () => ({
  doOnce: async () => ({ state: 'done', answer: await TicketRepository.sendMessage('在吗', 1) }),
}));
beforeAll(() => installPhone(createPhone()));
/**
 * A promise that never settles acts like a stream that stays open: `follow` does not get past its
 * await and `isLive` stays true.
 */
const follow = vi.spyOn(ChatStreamService, 'joinTicketChat').mockImplementation(() => new Promise(() => {}));
// Forgets the calls but keeps the implementation, so each test counts from zero.
beforeEach(() => {
  follow.mockClear();
});

const said = (id: number) => TicketMessage.fromJson({ id, ticket_id: 1, sender_type: 1, content: '在吗' });
const page = (...messages: TicketMessage[]) =>
  DomainResult.success({ ticket: undefined, messages, lastId: 0, hasMore: false });

// Both ways lead back to `open`, which a failed first page leaves at 'not yet': `retry` calls it
// directly, `sendReply` through `deliver` once the message is sent.
test.each([
  ['is opened by the next try', (chat: TicketChatController) => chat.retry()],
  [
    'is opened by whoever writes in it',
    (chat: TicketChatController) => {
      chat.set({ reply: '在吗' });
      return chat.sendReply();
    },
  ],
])('a talk whose first page failed %s', async (_, act) => {
  const fetch = vi.spyOn(TicketRepository, 'fetchChatMessages').mockResolvedValue(DomainResult.failure('网络异常'));
  vi.spyOn(TicketRepository, 'sendMessage').mockResolvedValue({ code: 1 });
  const chat = new TicketChatController(ServiceTicket.fromJson({ id: 1 }));
  await chat.open();
  // The stream is joined only after a first page has arrived, hence no call yet.
  expect([chat.state.error, follow.mock.calls.length]).toEqual(['网络异常', 0]);
  fetch.mockResolvedValue(page(said(1), said(2), said(3)));
  await act(chat);
  // Neither way waits for `open` to end, so the test polls. `open` sets the messages before it
  // joins the stream, so they are complete by then.
  await vi.waitFor(() => expect(follow).toHaveBeenCalledTimes(1));
  expect([chat.state.error, chat.state.messages.map(({ id }) => id)]).toEqual(['', [1, 2, 3]]);
});

test('what is said while the talk is still on its way stands in it', async () => {
  // Receives the promise's `resolve` below, so that the test decides when the page arrives.
  let answer = (_: ReturnType<typeof page>) => {};
  vi.spyOn(TicketRepository, 'fetchChatMessages').mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  const message = { id: 3, ticket_id: 1, sender_type: 1, content: '在吗' };
  vi.spyOn(TicketRepository, 'sendMessage').mockResolvedValue({ code: 1, data: { message } });
  const chat = new TicketChatController(ServiceTicket.fromJson({ id: 1 }));
  chat.set({ reply: '在吗' });
  // The order matters: the page is asked for, message 3 is sent and added, and only then do 1 and
  // 2 arrive. `open` merges them with what is there; replacing it would lose 3.
  const opening = chat.open();
  await chat.sendReply();
  answer(page(said(1), said(2)));
  await opening;
  expect(chat.state.messages.map(({ id }) => id)).toEqual([1, 2, 3]);
});

test('messages without an id neither melt together nor come twice when the talk is opened again', async () => {
  // Three of the four share id 0, text and time, so only their number shows whether one was
  // dropped or doubled.
  const answer = { code: 1, data: { messages: [0, 0, 5, 0].map((id) => ({ id, content: '在吗', create_time: id })) } };
  vi.restoreAllMocks();
  vi.spyOn(ChatStreamService, 'joinTicketChat').mockResolvedValue(undefined);
  // A fresh copy for each call gives new objects, as a real answer does. Shared objects could hide
  // doubles on the second visit.
  vi.spyOn(OtherAPI, 'ticketChatMessages').mockImplementation(async () => structuredClone(answer));
  const ticket = ServiceTicket.fromJson({ id: 1 });
  const chat = new TicketChatController(ticket);
  // The second visit merges the same page into the four messages kept from the first, and four
  // must remain. `enter` sets `isLive` back to true, so the wait cannot pass on the old value.
  for (let visit = 0; visit < 2; visit++) {
    chat.enter(ticket);
    await vi.waitFor(() => expect(chat.state.isLive).toBe(false));
    expect(chat.state.messages.map(({ id }) => id)).toEqual([0, 0, 0, 5]);
    chat.leave();
  }
});
