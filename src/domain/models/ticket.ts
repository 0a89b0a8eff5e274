/** Customer service: what people ask, what belongs to it, and what is said about it. The wire is loosely typed. */
import { anyText, isObject, type JsonObject, objectsIn } from '../parse';

/** In the order of their numbers on the wire. */
export type TicketStatus = 'pending' | 'processing' | 'closed';

export const TicketMessageType = { text: 1, image: 2, video: 3 } as const;

export interface TicketMessage {
  readonly id: number;
  readonly ticketId: number;
  readonly fromAgent: boolean;
  /** One of `TicketMessageType`; anything else is shown as text. */
  readonly messageType: number;
  /** The text, or the service's path of the file. */
  readonly content: string;
  readonly createTime: number;
}

/** A top-up that a ticket may name. Money is in fen, times in milliseconds. */
export interface TicketRechargeOrder {
  readonly id: number;
  readonly orderNumber: string;
  readonly description: string;
  readonly price: number;
  readonly createTime: number;
  /** Below 1 until it is paid. */
  readonly payTime: number;
}

export type TicketAttachmentType = 'image' | 'video';

/** A picture or a video: of the service, or a file of this phone that is still to be sent. */
export interface TicketAttachment {
  readonly type: TicketAttachmentType;
  readonly name: string;
  /** In bytes; 0 where it is not known. */
  readonly size: number;
  /** On the service; empty for a file that was not sent yet. */
  readonly path: string;
  /** Milliseconds, of a video of this phone. */
  readonly duration?: number;
  readonly localFile?: string;
}

export interface ServiceTicket {
  readonly id: number;
  readonly ticketNo: string;
  readonly category: number;
  readonly categoryName: string;
  readonly description: string;
  readonly status: TicketStatus;
  readonly updateTime: number;
  readonly attachments: readonly TicketAttachment[];
  readonly orders: readonly TicketRechargeOrder[];
  readonly hasUnread: boolean;
}

export interface TicketCategory {
  readonly id: number;
  readonly name: string;
}

/** A number without its fraction, or the text of a whole one, also in hexadecimal digits. */
export function parseTicketInt(value: unknown, fallback = 0): number {
  if (typeof value === 'number') return Math.trunc(value) + 0;
  const [, sign, digits] = /^([+-]?)(\d+|0x[\da-f]+)$/i.exec(anyText(value).trim()) ?? [];
  return digits ? Number(digits) * (sign === '-' ? -1 : 1) : fallback;
}

function boolOf(value: unknown): boolean {
  if (typeof value === 'number') return value !== 0;
  return ['true', '1'].includes(anyText(value).toLowerCase());
}

const nameOfPath = (path: string): string => path.slice(path.lastIndexOf('/') + 1);

/** A file that lies on the service. */
export const storedAttachment = (type: TicketAttachmentType, path: string): TicketAttachment => ({
  type,
  path,
  name: nameOfPath(path),
  size: 0,
});

export const TicketAttachment = {
  fromJson(json: JsonObject): TicketAttachment {
    const video = anyText(json.video);
    return video === '' ? storedAttachment('image', anyText(json.img)) : storedAttachment('video', video);
  },

  toPayload: ({ type, path }: TicketAttachment): JsonObject => (type === 'video' ? { video: path } : { img: path }),
};

export const TicketRechargeOrder = {
  fromJson: (json: JsonObject): TicketRechargeOrder => ({
    id: parseTicketInt(json.id),
    orderNumber: anyText(json.order_number),
    description: anyText(json.description),
    price: parseTicketInt(json.price),
    createTime: parseTicketInt(json.create_time),
    payTime: parseTicketInt(json.pay_time),
  }),
};

export const TicketMessage = {
  fromJson: (json: JsonObject): TicketMessage => ({
    id: parseTicketInt(json.id),
    ticketId: parseTicketInt(json.ticket_id),
    fromAgent: parseTicketInt(json.sender_type, 1) === 2,
    messageType: parseTicketInt(json.message_type, TicketMessageType.text),
    content: anyText(json.content),
    createTime: parseTicketInt(json.create_time),
  }),

  /** By their numbers; one without stands where its time puts it. */
  inOrder: (a: TicketMessage, b: TicketMessage): number =>
    a.id > 0 && b.id > 0 ? a.id - b.id : a.createTime - b.createTime,
};

const statuses: Record<number, TicketStatus> = { 1: 'processing', 2: 'closed' };

export const ServiceTicket = {
  fromJson(json: JsonObject): ServiceTicket {
    const related = isObject(json.related_info) ? json.related_info.orders : undefined;
    return {
      id: parseTicketInt(json.id),
      ticketNo: anyText(json.ticket_no),
      category: parseTicketInt(json.category),
      categoryName: anyText(json.category_name),
      description: anyText(json.description),
      status: statuses[parseTicketInt(json.status)] ?? 'pending',
      updateTime: parseTicketInt(json.update_time),
      attachments: objectsIn(json.attachment).map(TicketAttachment.fromJson),
      orders: objectsIn(related)
        .map(TicketRechargeOrder.fromJson)
        .filter(({ id, orderNumber }) => id > 0 && orderNumber !== ''),
      hasUnread: boolOf(json.has_unread),
    };
  },
};

const ranks: Record<TicketStatus, number> = { processing: 0, pending: 1, closed: 2 };

/** What is being looked at first, what is closed last; the latest first among equals. */
export const byUrgency = (a: ServiceTicket, b: ServiceTicket): number =>
  ranks[a.status] - ranks[b.status] || b.updateTime - a.updateTime;
