/*
 * Lets an account open support tickets, list them and exchange messages in them. The ticket store
 * in the shared world keeps tickets, messages and unread counts; the functions here check the
 * input, limit its size and shape the records. Orders and files that do not qualify are dropped
 * from a new ticket without refusing it.
 */
import type { Call, Handlers } from '../call';
import { Code } from '../codes';
import { Refusal } from '../refusal';
import { isRecord } from '../wire/body';
import { orderRecord } from '../world/money/orders';
import { pageBelow } from '../world/paging';
import { TICKET_CATEGORIES, type Ticket } from '../world/people/tickets';

const PAGE = 20;

const categories = Object.freeze({ list: TICKET_CATEGORIES });

/**
 * A category missing from the table still gets a name through the fallback.
 */
const record = (ticket: Ticket) => ({
  id: ticket.id,
  ticket_no: ticket.ticket_no,
  category: ticket.category,
  category_name: TICKET_CATEGORIES.find((each) => each.id === ticket.category)?.name ?? '其他',
  description: ticket.description,
  status: ticket.status,
  update_time: ticket.update_time,
  attachment: ticket.attachment,
  related_info: { orders: ticket.orders.map(orderRecord) },
  has_unread: ticket.unread > 0,
});

/** Only files that were uploaded here. */
function attachments(values: unknown[]): object[] {
  // Each entry yields one object or none, and only the path is copied, so other fields of the
  // request are not stored. A valid `img` wins when both are present.
  return values.filter(isRecord).flatMap(({ img, video }): object[] => {
    if (typeof img === 'string' && img.startsWith('/upload/')) return [{ img }];
    return typeof video === 'string' && video.startsWith('/upload/') ? [{ video }] : [];
  });
}

function submit({ account, params, world }: Call) {
  const description = params.text('description');
  const category = params.int('category');
  if (description === '') throw new Refusal(Code.wrongParameter, '请描述您遇到的问题');
  if (!TICKET_CATEGORIES.some((each) => each.id === category)) throw new Refusal(Code.wrongParameter, '请选择问题类型');
  const related = params.all.related_info;
  // The nested value arrives unchecked, so anything but an object with an array counts as no
  // orders.
  const orderIds: unknown[] = isRecord(related) && Array.isArray(related.order_ids) ? related.order_ids : [];
  // Filtering the account's own orders, not looking up the ids sent, leaves out ids that belong to
  // others. The comparison is strict: the text "7" does not match the number 7.
  const orders = world.orders.of(account).filter((each) => orderIds.includes(each.id));
  // The limit applies after the filter, so unusable entries take none of the nine places.
  const attachment = attachments(params.list('attachment')).slice(0, 9);
  return { ticket: record(world.tickets.submit(account, { category, description, attachment, orders })) };
}

function messages({ account, params, world }: Call) {
  const ticket = world.tickets.get(params.int('ticket_id'), account);
  const lastId = params.int('last_id');
  // Only a request for the newest page marks the ticket as read. It happens before the record is
  // built, so `has_unread` is already false in this answer.
  if (lastId === 0) ticket.unread = 0;
  // `reverse` works in place; the copy keeps the ticket's own messages in their order.
  const page = pageBelow([...ticket.messages].reverse(), lastId, PAGE, (each) => each.id);
  return { ticket: record(ticket), messages: page.rows, last_id: page.last_id };
}

function send({ account, params, world }: Call) {
  const ticket = world.tickets.get(params.int('ticket_id'), account);
  const type = params.int('message_type', 1);
  const content = params.text('content');
  if (content === '' || ![1, 2, 3].includes(type)) throw new Refusal(Code.wrongParameter, '消息内容不能为空');
  // Any type but 1 must carry the path of an uploaded file, not free text.
  if (type !== 1 && !content.startsWith('/upload/')) throw new Refusal(Code.wrongParameter, '请重新上传文件');
  // Longer content is cut to 2000 characters, not refused.
  return { message: world.tickets.write(ticket, 1, type, content.slice(0, 2000)) };
}

export const ticket: Handlers = {
  '/im/ticket_unread_count': ({ account, world }) => ({ unread_count: world.tickets.unreadOf(account) }),
  '/im/ticket_category_list': () => categories,
  '/im/ticket_list': ({ account, params, world }) => {
    const page = pageBelow(world.tickets.of(account), params.int('last_id'), PAGE, (each) => each.id);
    return { list: page.rows.map(record), last_id: page.last_id };
  },
  '/im/ticket_chat_messages': messages,
  '/im/ticket_chat_send': send,
  '/im/ticket_submit': submit,
};
