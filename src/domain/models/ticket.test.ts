/*
 * Pins how tickets and their messages are read from loosely typed JSON, and the order in which a
 * list of tickets is shown. Unusable input is expected to end in a default or to be left out, not
 * to throw.
 */
import { expect, it } from 'vitest';
import { byUrgency, parseTicketInt, ServiceTicket, TicketMessage } from './ticket';

// A number loses its fraction, but a text with one is no whole number and falls back to 0.
it.each([
  [12.9, 12],
  [' 42 ', 42],
  ['0x1f', 31],
  ['-5', -5],
  ['12.9', 0],
  ['letters', 0],
  [undefined, 0],
])('reads %o as %i', (given, expected) => expect(parseTicketInt(given)).toBe(expected));

it('reads a ticket however loosely it is written', () => {
  const ticket = ServiceTicket.fromJson({
    id: '7',
    status: '1',
    has_unread: 'TRUE',
    attachment: [{ img: 'a/b/c.png' }, { img: 'x.png', video: '/upload/v.mp4' }, 'nothing', {}],
    related_info: { orders: [{ id: 1, order_number: 'R1', price: 1999 }, { id: 0, order_number: 'R2' }, { id: 2 }] },
  });
  expect(ticket).toMatchObject({ id: 7, status: 'processing', hasUnread: true, orders: [{ id: 1, price: 1999 }] });
  // The video wins where both keys stand, the bare text is dropped, and the empty object stays as
  // an image without a name.
  expect(ticket.attachments.map(({ type, name }) => `${type} ${name}`)).toEqual([
    'image c.png',
    'video v.mp4',
    'image ',
  ]);
  // Status 3 has no entry of its own, so it reads as pending.
  const bare = ServiceTicket.fromJson({ status: 3, attachment: 'x', related_info: [], has_unread: 'yes' });
  expect(bare).toMatchObject({ status: 'pending', attachments: [], orders: [], hasUnread: false });
});

it.each([
  [{}, { fromAgent: false, messageType: 1 }],
  [
    { sender_type: '2', message_type: 2 },
    { fromAgent: true, messageType: 2 },
  ],
])('knows who wrote %o', (json, expected) => expect(TicketMessage.fromJson(json)).toMatchObject(expected));

it('puts what is being looked at first and what is closed last', () => {
  const given = [
    [2, 9],
    [0, 1],
    [1, 3],
    [1, 5],
  ].map(([status, update_time]) => ServiceTicket.fromJson({ status, update_time }));
  // The closed ticket has the latest time, 9, and still comes last: status decides before time.
  expect(given.sort(byUrgency).map(({ updateTime }) => updateTime)).toEqual([5, 3, 1, 9]);
});
