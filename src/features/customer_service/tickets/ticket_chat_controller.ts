import { Application } from '@/core/foundation/event_bus';
import { CancelIMEvent } from '@/core/foundation/events';
import { ChatStreamService } from '@/core/services/chat_stream_service';
import { copyPlainText } from '@/core/services/device/copy_plain_text';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { type TicketChatPage, TicketRepository, ticketErrorText } from '@/data/repositories/ticket_repository';
import { countCharacters } from '@/domain/characters';
import { eachOnce } from '@/domain/identity';
import { type ServiceTicket, TicketMessage, TicketMessageType } from '@/domain/models/ticket';
import { seekNews } from '@/kit/paged/seek_news';
import { PickedFiles } from '@/kit/pictures/picked_files';
import { ToastService } from '@/kit/toast/toast_service';
import type { PickedFile } from '@/platform/contract/phone';
import { type Ended, goesOn } from '@/shared/once/endings';
import { doOnce } from '@/shared/once/once';
import { askAgain, tell } from '@/shared/once/telling';
import { pictureFault } from '../feedback/attachment_rules';
import { syncTicketUnreadCount } from './unread_tickets';

const longestReply = 2000;

interface TicketChatState {
  ticket: ServiceTicket;
  /** The oldest first. */
  messages: readonly TicketMessage[];
  loading: boolean;
  error: string;
  hasOlder: boolean;
  /** The older pages brought nothing new: further ones are asked for when somebody wants them. */
  rests: boolean;
  /** False once the stream of new messages has been given up. */
  isLive: boolean;
  reply: string;
  sending: 'reply' | 'images' | undefined;
}

/** Why something could not be sent. */
interface Fault {
  reason: string;
  /** Otherwise it may still arrive. */
  isLost: boolean;
}

/** The ticket was closed meanwhile. */
const isOver = (reason: string): boolean => reason.includes('已完结');

/** Adds what is not there yet; the same messages when there is nothing to add. */
function mergeMessages(known: readonly TicketMessage[], added: readonly TicketMessage[]): readonly TicketMessage[] {
  const all = eachOnce([...known, ...added], ({ id }) => id);
  return all.length === known.length ? known : all.sort(TicketMessage.inOrder);
}

/** The conversation about one ticket. It can be left and opened again, and what is being sent goes on meanwhile. */
export class TicketChatController extends Store<TicketChatState> {
  private olderThan = 0;
  /** The visit for which an older page is on its way. */
  private loadingOlder: number | undefined;
  /** From the first page on the chat also hears what is new. */
  private opening: 'not yet' | 'now' | 'done' = 'not yet';
  /** Grows when it is left: answers to an earlier visit change nothing. */
  private visit = 0;
  private isLeft = false;
  /** The reply that is on its way. */
  private sent = '';

  constructor(ticket: ServiceTicket) {
    super({
      ticket: { ...ticket, hasUnread: false },
      messages: [],
      loading: true,
      error: '',
      hasOlder: false,
      rests: false,
      isLive: true,
      reply: '',
      sending: undefined,
    });
  }

  private get id(): number {
    return this.state.ticket.id;
  }

  /** Words that would be lost with the page. Whoever sees that a ticket is closed may copy them there. */
  get hasWords(): boolean {
    const reply = this.state.reply.trim();
    return reply !== '' && reply !== this.sent && this.state.ticket.status !== 'closed';
  }

  enter(ticket: ServiceTicket): void {
    this.isLeft = false;
    this.set({ ticket: { ...ticket, hasUnread: false }, isLive: true });
    void this.open();
  }

  leave(): void {
    if (this.isLeft) return;
    this.isLeft = true;
    this.visit++;
    this.opening = 'not yet';
    Application.eventBus.fire(new CancelIMEvent());
  }

  async open(): Promise<void> {
    if (this.opening !== 'not yet') return;
    const { visit } = this;
    this.opening = 'now';
    this.set({ loading: this.state.messages.length === 0, error: '' });
    const result = await TicketRepository.fetchChatMessages(this.id);
    if (visit !== this.visit) return;
    this.opening = result.isSuccess ? 'done' : 'not yet';
    if (!result.isSuccess) return this.set({ loading: false, error: ticketErrorText(result, '聊天记录加载失败') });
    // What was said since the question is not in its answer.
    this.begin({ ...result.data, messages: mergeMessages(result.data.messages, this.state.messages) });
    void syncTicketUnreadCount();
    void this.follow();
  }

  /** Hears of new messages until the chat is left, or until the service has been silent for minutes. */
  async follow(): Promise<void> {
    const { visit } = this;
    this.set({ isLive: true });
    await ChatStreamService.joinTicketChat(this.id, {
      onMessage: this.hear,
      onConnected: () => void this.catchUp(),
    });
    if (visit === this.visit) this.set({ isLive: false });
  }

  async loadOlder(): Promise<void> {
    const { visit } = this;
    if (this.loadingOlder === visit || !this.state.hasOlder) return;
    this.loadingOlder = visit;
    this.set({ rests: false, error: '' });
    let from = this.olderThan;
    const { page: result, rests } = await seekNews(
      async () => {
        const answer = await TicketRepository.fetchChatMessages(this.id, from);
        if (answer.isSuccess) from = answer.data.lastId;
        return answer;
      },
      ({ data }) =>
        data?.hasMore === true &&
        visit === this.visit &&
        mergeMessages(this.state.messages, data.messages) === this.state.messages,
    );
    if (visit !== this.visit) return;
    this.loadingOlder = undefined;
    if (!result.isSuccess) return this.set({ error: ticketErrorText(result, '更多聊天记录加载失败') });
    const { messages, hasMore } = result.data;
    this.olderThan = from;
    this.set({ messages: mergeMessages(this.state.messages, messages), hasOlder: hasMore, rests, error: '' });
  }

  /** Whatever of the talk could not be had is asked for again. */
  readonly retry = (): void => void (this.opening === 'done' ? this.loadOlder() : this.open());

  async sendReply(): Promise<void> {
    const text = this.state.reply.trim();
    if (text === '' || this.state.sending) return;
    if (countCharacters(text) > longestReply) return ToastService.error(`content最多支持${longestReply}个字符`);
    this.set({ sending: 'reply' });
    this.sent = text;
    const fault = await this.deliver(text, TicketMessageType.text, ({ state }) => {
      this.sent = '';
      if (state === 'done' && this.state.reply.trim() === text) this.set({ reply: '' });
    });
    if (fault) this.refuse(fault.reason);
    this.set({ sending: undefined });
  }

  /** A closed ticket takes no more; what was written for it need not be written again elsewhere. */
  async takeReplyAlong(): Promise<void> {
    if (!(await copyPlainText(this.state.reply))) return ToastService.error('复制失败');
    ToastService.success('内容已复制');
    this.set({ reply: '' });
  }

  async sendImages(): Promise<void> {
    if (this.state.sending) return;
    const files = await PickedFiles.pictures({ many: true, quality: 82 });
    if (files.length === 0 || this.state.sending) return;
    this.set({ sending: 'images' });
    const faults = new Set(files.map(pictureFault));
    for (const fault of faults) if (fault) ToastService.error(fault);
    await PickedFiles.sending(() => this.sendAll(files.filter((file) => !pictureFault(file))));
    this.set({ sending: undefined });
  }

  override dispose(): void {
    this.leave();
    super.dispose();
  }

  /** One after the other. Those that could not be sent are offered again, wherever the person is by then. */
  private async sendAll(files: readonly PickedFile[]): Promise<void> {
    const lost: PickedFile[] = [];
    let why = '';
    for (const file of files) {
      const fault = await this.sendImage(file.path);
      if (fault?.isLost) lost.push(file);
      if (fault?.isLost) why = fault.reason;
      else if (fault) this.refuse(fault.reason);
    }
    if (lost.length === 0) return;
    if (isOver(why)) return this.refuse(why);
    const text = `发给客服的图片有${lost.length}张发送失败：${why}`;
    if (await askAgain(text, '重新发送')) await this.sendAll(lost);
  }

  /** Answers why it could not be sent. */
  private async sendImage(file: string): Promise<Fault | undefined> {
    const upload = await TicketRepository.uploadImage(file);
    if (!upload.isSuccess) return { reason: ticketErrorText(upload, '图片上传失败'), isLost: true };
    if (upload.data === '') return { reason: '图片上传返回异常', isLost: true };
    return this.deliver(upload.data, TicketMessageType.image);
  }

  /** Answers why it could not be sent. `onEnd` hears what has become of it, perhaps much later. */
  private async deliver(
    content: string,
    type: number,
    onEnd: (end: Ended) => void = () => {},
  ): Promise<Fault | undefined> {
    const message = { kind: 'ticket message', ticket: this.id, content, type } as const;
    const sent = await doOnce(message);
    if (sent && sent.state !== 'unclear') onEnd(sent);
    if (sent?.state === 'done') {
      const said = TicketRepository.sentMessage(sent.answer);
      if (said) this.add([said]);
      else await this.catchUp();
      // Whoever says something wants to hear the answer, also in a talk that could not be opened before.
      if (!this.isLeft) void this.open();
      return undefined;
    }
    if (sent?.state === 'unclear')
      void sent.end?.then((end) => {
        onEnd(end);
        if (end.state === 'done') void this.catchUp();
      });
    // The page has gone with the words: whoever hears of it can still copy them.
    if (sent?.state === 'refused' && this.disposed && type === TicketMessageType.text) {
      void tell(message, sent);
      return undefined;
    }
    // Without an outcome the same words are on their way already, from before the talk was left.
    if (!sent) return this.disposed ? undefined : { reason: goesOn, isLost: false };
    return { reason: sent.reason, isLost: sent.state === 'refused' };
  }

  private refuse(reason: string): void {
    ToastService.error(reason);
    if (isOver(reason)) this.set({ ticket: { ...this.state.ticket, status: 'closed' } });
  }

  private begin({ ticket, messages, lastId, hasMore }: TicketChatPage): void {
    this.olderThan = lastId;
    this.set({ ticket: this.refreshed(ticket), messages, hasOlder: hasMore, rests: false, loading: false });
  }

  private refreshed(ticket: ServiceTicket | undefined): ServiceTicket {
    return ticket ? { ...ticket, id: this.id, hasUnread: false } : this.state.ticket;
  }

  /** Brings what was said while there was no connection. */
  private async catchUp(): Promise<void> {
    const result = await TicketRepository.fetchChatMessages(this.id);
    if (!result.isSuccess || this.disposed) return;
    const { ticket, messages } = result.data;
    const newest = this.state.messages.at(-1)?.id ?? 0;
    // More was said than one page holds: the rest is loaded from there upwards.
    if (result.data.hasMore && messages[0]!.id > newest) return this.begin(result.data);
    this.set({ ticket: this.refreshed(ticket), messages: mergeMessages(this.state.messages, messages) });
  }

  private add(messages: TicketMessage[], change: Partial<ServiceTicket> = {}): void {
    const updateTime = messages.at(-1)?.createTime ?? this.state.ticket.updateTime;
    this.set({
      messages: mergeMessages(this.state.messages, messages),
      ticket: { ...this.state.ticket, ...change, updateTime },
    });
  }

  private readonly hear = (text: string): void => {
    try {
      const message = TicketRepository.parseChatEvent(text);
      if (message?.ticketId !== this.id || this.isLeft) return;
      this.add([message], this.state.ticket.status === 'pending' ? { status: 'processing' } : {});
      void syncTicketUnreadCount();
    } catch (error) {
      appLog(`解析工单客服消息失败: ${error}`);
    }
  };
}
