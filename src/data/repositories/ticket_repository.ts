import { OrderAPI } from '@/core/services/api/api_order';
import { OtherAPI } from '@/core/services/api/api_other';
import type { ApiAnswer } from '@/domain/api_answer';
import { DomainPage, DomainResult } from '@/domain/domain_result';
import { identify } from '@/domain/identity';
import { Order } from '@/domain/models/order';
import {
  parseTicketInt,
  ServiceTicket,
  TicketAttachment,
  type TicketCategory,
  TicketMessage,
  type TicketRechargeOrder,
} from '@/domain/models/ticket';
import { anyText, isObject, type JsonObject, objectsIn, parseList } from '@/domain/parse';
import type { MissionName } from '@/platform/contract/missions';

export interface TicketChatPage {
  /** The ticket as the service now has it. */
  readonly ticket: ServiceTicket | undefined;
  /** The oldest first. */
  readonly messages: readonly TicketMessage[];
  readonly lastId: number;
  readonly hasMore: boolean;
}

/** Turns a successful answer's data into what the caller wants; a refusal keeps the service's words. */
function resultOf<T>({ code, error, data }: ApiAnswer<Record<string, unknown>>, read: (data: JsonObject) => T) {
  if (code === 1) return DomainResult.success(read(data ?? {}));
  return DomainResult.failure(anyText(error));
}

const pathOf = (data: JsonObject): string => anyText(data.path);
const ticketOf = (value: unknown) => (isObject(value) ? ServiceTicket.fromJson(value) : undefined);
const messageOf = (value: unknown) => (isObject(value) ? TicketMessage.fromJson(value) : undefined);

/** The service's reason, or this text where it gave none. */
export const ticketErrorText = ({ error }: DomainResult<unknown>, fallback: string): string => error || fallback;

/** Everything that customer service is asked. It keeps nothing. */
export const TicketRepository = {
  /** Nothing where the service names no categories, or none that can be read. */
  fetchCategories: async () =>
    resultOf(await OtherAPI.ticketCategoryList(), ({ list }): TicketCategory[] | undefined => {
      if (!Array.isArray(list)) return undefined;
      // The one for everything else has no number of its own.
      const categories = objectsIn(list)
        .map(({ id, name }) => ({ id: parseTicketInt(id ?? 0, -1), name: anyText(name).trim() }))
        .filter(({ id, name }) => id >= 0 && name !== '');
      return categories.length > 0 ? categories : undefined;
    }),

  fetchTickets: async (lastId = 0) =>
    resultOf(await OtherAPI.ticketList(lastId), ({ list, last_id }) =>
      DomainPage.of(objectsIn(list).map(ServiceTicket.fromJson), parseTicketInt(last_id)),
    ),

  /** The newest messages, or those before the cursor. */
  fetchChatMessages: async (ticketId: number, lastId = 0) =>
    resultOf(await OtherAPI.ticketChatMessages(ticketId, lastId), (data): TicketChatPage => {
      const said = identify(objectsIn(data.messages).map(TicketMessage.fromJson), ({ id }) => id);
      const messages = [...said].sort(TicketMessage.inOrder);
      const page = DomainPage.of(messages, parseTicketInt(data.last_id));
      return { ticket: ticketOf(data.ticket), messages, lastId: page.lastId, hasMore: page.hasMore };
    }),

  submitTicket: (
    attachments: readonly TicketAttachment[],
    category: number,
    description: string,
    related?: JsonObject,
    mission?: MissionName,
  ) => OtherAPI.ticketSubmit(attachments.map(TicketAttachment.toPayload), category, description, related, mission),
  /** The ticket that was made; the answer may have come without it. */
  submittedTicket: (answer: ApiAnswer<{ ticket: object }> | undefined) => ticketOf(answer?.data?.ticket),

  sendMessage: (content: string, ticketId: number, messageType = 1, mission?: MissionName) =>
    OtherAPI.ticketChatSend(content, messageType, ticketId, mission),
  sentMessage: (answer: ApiAnswer<{ message: object }> | undefined) => messageOf(answer?.data?.message),

  /** Gives the path under which the service keeps the picture. */
  uploadImage: async (file: string) => resultOf(await OtherAPI.ticketUploadImage(file), pathOf),

  uploadVideo: async (file: string, seconds: number, name: string, contentType = '') =>
    resultOf(await OtherAPI.ticketUploadVideo({ file }, seconds, name, contentType), pathOf),

  /** Top-ups only; what was paid for a membership is not among them. */
  fetchRechargeOrders: async (lastId: number) =>
    resultOf(await OrderAPI.getList(lastId, 1), ({ orders, last_id }): DomainPage<TicketRechargeOrder> => {
      const next = parseTicketInt(last_id);
      const items = parseList(orders, Order.fromJson)
        .filter(({ price_plan }) => price_plan === 0)
        .map(({ id, order_number, description, price, create_time, pay_time }) => ({
          id,
          orderNumber: order_number,
          description,
          price,
          createTime: create_time,
          payTime: pay_time,
        }));
      return { items, lastId: next, hasMore: next !== 0 && Array.isArray(orders) && orders.length > 0 };
    }),

  /** A message out of the ticket's stream; nothing for any other frame. Fails for what is not JSON. */
  parseChatEvent(text: string): TicketMessage | undefined {
    const frame: unknown = JSON.parse(text);
    return isObject(frame) && frame.cmd === 'ticket_message' ? messageOf(frame.message) : undefined;
  },
};
