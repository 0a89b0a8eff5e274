/*
 * Keeps customer service tickets with their conversations and answers them from ready-made texts.
 * A new ticket or a message from the person starts a timer; when it fires, the answer goes through
 * the same write method as other messages, which updates the ticket and then tells the listeners
 * under its id. A closed ticket takes no more messages. Timers are not part of a ticket, so after
 * a restart they have to be started again.
 */
import { EventEmitter } from 'node:events';
import { Code } from '../../codes';
import { Refusal } from '../../refusal';
import type { Order } from '../money/orders';
import type { Account } from './account';

/**
 * The ids are also the keys of the answers; a category without answers of its own gets those of 0.
 */
export const TICKET_CATEGORIES = [
  { id: 1, name: '充值' },
  { id: 2, name: '提现' },
  { id: 3, name: '游戏' },
  { id: 4, name: '观影' },
  { id: 5, name: '功能' },
  { id: 0, name: '其他' },
];

/** What the agent says first, then after each further message; the last one stays. */
const ANSWERS: Record<number, string[]> = {
  1: [
    '您好，我是客服小云。您的支付问题已收到，我先核对一下订单。',
    '这笔订单我看到了，正在和支付渠道核对，请稍等片刻。',
    '好的，已经补充给支付同事，有结果会在这里回复您。',
  ],
  2: [
    '您好，我是客服小云。我先帮您查看提现进度。',
    '收到。您也可以先看一下收款账户的户名和开户行是否填写正确。',
    '明白了，已经登记。进度有变化时会在这里回复您。',
  ],
  3: [
    '您好，我是客服小云。请告诉我是哪款游戏，以及出现问题的时间。',
    '收到，已经记下来了。您也可以先退出游戏再进一次试试。',
    '好的，已经转给游戏同事查看，有结果会在这里回复您。',
  ],
  4: [
    '您好，我是客服小云。请说一下视频标题和出现问题的时间，方便我们定位。',
    '收到，这个视频我们会检查。您也可以先换一个网络再播放一次。',
    '好的，已经补充到检查记录里，有结果会在这里回复您。',
  ],
  5: [
    '您好，我是客服小云。您的建议已收到，能再说说是在哪个页面遇到的吗？',
    '明白了。为了您的账号安全，请不要在对话里发送密码或验证码。',
    '已经整理给产品同事，谢谢您说得这么细。',
  ],
  0: ['您好，我是客服小云，您的问题已收到，请稍等片刻。', '收到，已经补充到您的反馈里了。'],
};
const ABOUT_FILE = '文件收到了，我看一下。';
const TO_THANKS = '不客气！还有问题随时在这里找我。';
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
  /**
   * Messages from customer service that came while nobody was listening to this ticket.
   */
  unread: number;
}

/** Customer service: an agent who answers by itself, so that a conversation can be tried on one machine. */
export class Tickets {
  private readonly all: Ticket[] = [];
  /** Tells whoever follows a ticket about each new message, by the ticket's id. */
  readonly news = new EventEmitter().setMaxListeners(0);

  /**
   * The latest timer of each ticket, kept so that a further message can cancel it.
   */
  private readonly answering = new WeakMap<Ticket, NodeJS.Timeout>();

  constructor(private readonly nextId: () => number) {}

  of(owner: Account): Ticket[] {
    return this.all.filter((each) => each.owner === owner).sort((a, b) => b.id - a.id);
  }

  find(id: number): Ticket | undefined {
    return this.all.find((each) => each.id === id);
  }

  get(id: number, owner: Account): Ticket {
    const ticket = this.find(id);
    // Someone else's ticket is refused just like a missing one, so the reply does not tell which
    // ids exist.
    if (ticket?.owner !== owner) throw new Refusal(Code.failed, '工单不存在');
    return ticket;
  }

  unreadOf(owner: Account): number {
    return this.of(owner).reduce((sum, each) => sum + each.unread, 0);
  }

  submit(owner: Account, given: Pick<Ticket, 'category' | 'description' | 'attachment' | 'orders'>): Ticket {
    // Status 0 and 1 both count as open, so a fourth ticket is refused while three are unfinished.
    if (this.of(owner).filter((each) => each.status !== 2).length >= OPEN_TICKETS) {
      throw new Refusal(Code.tooOften, `最多提交${OPEN_TICKETS}个工单，请等待处理完成后再提交`);
    }
    const id = this.nextId();
    const now = Date.now();
    const ticket: Ticket = {
      ...given,
      id,
      ticket_no: numberOf(id, now),
      owner,
      status: 0,
      update_time: now,
      messages: [],
      unread: 0,
    };
    this.all.push(ticket);
    this.answerSoon(ticket);
    return ticket;
  }

  /** One that was settled long ago: the person and the agent wrote in turns, ten minutes apart. */
  settled(owner: Account, given: Pick<Ticket, 'category' | 'description' | 'orders'>, time: number, talk: string[]) {
    const id = this.nextId();
    // Customer service has the even places, starting with 0. With three texts, the last is dated
    // 20 minutes after the first.
    const messages = talk.map(
      (content, at): TicketMessage => ({
        id: this.nextId(),
        ticket_id: id,
        sender_type: at % 2 === 0 ? 2 : 1,
        message_type: 1,
        content,
        create_time: time + at * 600_000,
      }),
    );
    // Without any talk, the ticket counts as last changed when it was opened.
    const update_time = messages.at(-1)?.create_time ?? time;
    const ticket_no = numberOf(id, time);
    this.all.push({ ...given, id, ticket_no, owner, status: 2, update_time, attachment: [], messages, unread: 0 });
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
      // Moves a waiting ticket on; a later message from the person leaves the status as it is.
      ticket.status = 1;
      // What an open chat receives has been read.
      if (this.news.listenerCount(String(ticket.id)) === 0) ticket.unread += 1;
    } else {
      this.answerSoon(ticket);
    }
    // Listeners run at once, inside this call, so the ticket is brought up to date before they
    // hear of the message.
    this.news.emit(String(ticket.id), message);
    return message;
  }

  /** Those that still wait for an answer after a restart. */
  resume(): void {
    // A ticket without messages counts as waiting too. A closed one may get a timer here, but its
    // answer then does nothing.
    for (const ticket of this.all) if (ticket.messages.at(-1)?.sender_type !== 2) this.answerSoon(ticket);
  }

  /** The agent answers once, when the person has finished. */
  private answerSoon(ticket: Ticket): void {
    // Each new message starts the wait again: two messages one second apart get one answer, 1.5
    // seconds after the second.
    clearTimeout(this.answering.get(ticket));
    // The status is checked when the timer fires, since the ticket may have been closed meanwhile
    // and writing to it would throw.
    const answer = () => ticket.status !== 2 && this.write(ticket, 2, 1, answerTo(ticket));
    // Without unref, a pending answer would keep the process from ending.
    this.answering.set(ticket, setTimeout(answer, AGENT_DELAY).unref());
  }
}

/**
 * The Swedish format writes year, month and day with dashes; without them, eight digits stand
 * before the id. The id is what keeps numbers of the same day apart.
 */
const numberOf = (id: number, time: number): string =>
  `T${new Date(time).toLocaleDateString('sv').replaceAll('-', '')}${id}`;

function answerTo({ category, messages }: Ticket): string {
  const last = messages.at(-1);
  // Checked before the words of thanks, because the content of a picture or video is not text to
  // search. A new ticket has no last message and goes straight on to the first answer.
  if (last && last.message_type !== 1) return ABOUT_FILE;
  if (last && /谢谢|感谢|多谢/.test(last.content)) return TO_THANKS;
  const answers = ANSWERS[category] ?? ANSWERS[0]!;
  // Counts the answers already in the conversation to find the next one. The replies to files and
  // thanks are not in this list, so they use up no step.
  const given = messages.filter((each) => answers.includes(each.content)).length;
  // With three answers, counts 0, 1 and 2 pick them in order, and a count of 3 or more stays at
  // the last.
  return answers[Math.min(given, answers.length - 1)]!;
}
