import { EventEmitter } from 'node:events';
import { Refusal } from '../../call';
import { Code } from '../../codes';
import type { Order } from '../money/orders';
import type { Account } from './account';

export const TICKET_CATEGORIES = [
  { id: 1, name: '充值与支付' },
  { id: 2, name: '会员权益' },
  { id: 3, name: '提现' },
  { id: 4, name: '播放与下载' },
  { id: 5, name: '账号与安全' },
  { id: 6, name: '其他' },
];

const GREETINGS: Record<number, string> = {
  1: '您好，我是客服小云。已收到您的支付问题，请提供订单号或付款截图，我马上核对。',
  2: '您好，我是客服小云。请告诉我您的会员名称，以及哪项权益没有生效。',
  3: '您好，我是客服小云。提现一般几分钟内到账，我先帮您查看进度。',
  4: '您好，我是客服小云。请说一下视频标题和出现问题的时间，方便我们定位。',
  5: '您好，我是客服小云。为了您的账号安全，请不要在对话里发送密码或验证码。',
};
const GREETING = '您好，我是客服小云，您的问题已收到，请稍等片刻。';
const REPLY = '收到，已经记录下来了。处理有进展时会在这里通知您。';
const AGENT_DELAY = 1500;
const OPEN_TICKETS = 3;

/** 0 waits for an answer, 1 is being looked at, 2 is closed. */
export type TicketStatus = 0 | 1 | 2;

export interface TicketMessage {
  id: number;
  ticket_id: number;
  /** 1 the person, 2 customer service. */
  sender_type: 1 | 2;
  /** 1 text, 2 picture, 3 video. */
  message_type: number;
  content: string;
  create_time: number;
}

export interface Ticket {
  id: number;
  ticket_no: string;
  owner: Account;
  category: number;
  description: string;
  status: TicketStatus;
  update_time: number;
  attachment: object[];
  orders: Order[];
  messages: TicketMessage[];
  unread: number;
}

/** Customer service: an agent who answers by itself, so that a conversation can be tried on one machine. */
export class Tickets {
  private readonly all: Ticket[] = [];
  /** Tells whoever follows a ticket about each new message, by the ticket's id. */
  readonly news = new EventEmitter().setMaxListeners(0);

  constructor(private readonly nextId: () => number) {}

  of(owner: Account): Ticket[] {
    return this.all.filter((each) => each.owner === owner).sort((a, b) => b.id - a.id);
  }

  find(id: number): Ticket | undefined {
    return this.all.find((each) => each.id === id);
  }

  get(id: number, owner: Account): Ticket {
    const ticket = this.find(id);
    if (ticket?.owner !== owner) throw new Refusal(Code.failed, '工单不存在');
    return ticket;
  }

  unreadOf(owner: Account): number {
    return this.of(owner).reduce((sum, each) => sum + each.unread, 0);
  }

  submit(owner: Account, given: Pick<Ticket, 'category' | 'description' | 'attachment' | 'orders'>): Ticket {
    if (this.of(owner).filter((each) => each.status !== 2).length >= OPEN_TICKETS) {
      throw new Refusal(Code.tooOften, `最多提交${OPEN_TICKETS}个工单，请等待处理完成后再提交`);
    }
    const id = this.nextId();
    const now = Date.now();
    const day = new Date(now).toLocaleDateString('sv').replaceAll('-', '');
    const ticket: Ticket = {
      ...given,
      id,
      ticket_no: `T${day}${id}`,
      owner,
      status: 0,
      update_time: now,
      messages: [],
      unread: 0,
    };
    this.all.push(ticket);
    this.answerSoon(ticket, GREETINGS[given.category] ?? GREETING);
    return ticket;
  }

  write(ticket: Ticket, sender: 1 | 2, type: number, content: string): TicketMessage {
    if (ticket.status === 2) throw new Refusal(Code.failed, '该工单已完结，无法继续发送消息');
    const message: TicketMessage = {
      id: this.nextId(),
      ticket_id: ticket.id,
      sender_type: sender,
      message_type: type,
      content,
      create_time: Date.now(),
    };
    ticket.messages.push(message);
    ticket.update_time = message.create_time;
    if (sender === 2) {
      ticket.status = 1;
      ticket.unread += 1;
    } else {
      this.answerSoon(ticket, REPLY);
    }
    this.news.emit(String(ticket.id), message);
    return message;
  }

  private answerSoon(ticket: Ticket, text: string): void {
    const answer = () => ticket.status !== 2 && this.write(ticket, 2, 1, text);
    setTimeout(answer, AGENT_DELAY).unref();
  }
}
