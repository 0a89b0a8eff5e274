import { Application } from '@/core/foundation/event_bus';
import { CancelIMEvent } from '@/core/foundation/events';
import { ChatStreamService } from '@/core/services/chat_stream_service';
import { PickedFiles } from '@/core/services/picked_files';
import { Store } from '@/core/state/notifier';
import { appLog } from '@/core/utils/log_service';
import { type TicketChatPage, TicketRepository, ticketErrorText } from '@/data/repositories/ticket_repository';
import { countCharacters } from '@/domain/characters';
import { MessageType, type ServiceTicket, type TicketMessage } from '@/domain/models/ticket';
import { ToastService } from '@/kit/toast/toast_service';
import { doOnce, goesOn } from '@/shared/once/once';
import { pictureFault } from '../feedback/attachment_rules';
import { syncTicketUnreadCount } from './unread_tickets';

const longestReply = 2000;

interface TicketChatState {
  ticket: ServiceTicket;
  /** In the order of their ids. */
  messages: readonly TicketMessage[];
  loading: boolean;
  error: string;
  hasOlder: boolean;
  /** False once the stream of new messages has been given up. */
  isLive: boolean;
  reply: string;
  sending: 'reply' | 'images' | undefined;
}

/** Adds what is not there yet. A message without an id is never taken for another one. */
function mergeMessages(known: readonly TicketMessage[], added: readonly TicketMessage[]): readonly TicketMessage[] {
  const ids = new Set(known.map(({ id }) => id));
  const fresh = added.filter(({ id }) => id === 0 || (!ids.has(id) && ids.add(id)));
  return fresh.length === 0 ? known : [...known, ...fresh].sort((a, b) => a.id - b.id);
}

/** The conversation about one ticket, from its opening until the person leaves it. */
export class TicketChatController extends Store<TicketChatState> {
  private olderThan = 0;
  private loadingOlder = false;
  /** From the first page on the chat also hears what is new. */
  private opening: 'not yet' | 'now' | 'done' = 'not yet';
  /** The last words that the service has taken, perhaps after the talk was left. */
  private taken = '';

  constructor(ticket: ServiceTicket, reply = '') {
    super({
      ticket: { ...ticket, hasUnread: false },
      messages: [],
      loading: true,
      error: '',
      hasOlder: false,
      isLive: true,
      reply,
      sending: undefined,
    });
  }

  private get id(): number {
    return this.state.ticket.id;
  }

  get unsent(): string {
    const { reply } = this.state;
    return reply.trim() === this.taken ? '' : reply;
  }

  async open(): Promise<void> {
    if (this.opening !== 'not yet') return;
    this.opening = 'now';
    this.set({ loading: this.state.messages.length === 0, error: '' });
    const result = await TicketRepository.fetchChatMessages(this.id);
    this.opening = result.isSuccess ? 'done' : 'not yet';
    if (this.disposed) return;
    if (!result.isSuccess) return this.set({ loading: false, error: ticketErrorText(result, '聊天记录加载失败') });
    // What was said since the question is not in its answer.
    this.begin({ ...result.data, messages: mergeMessages(result.data.messages, this.state.messages) });
    void syncTicketUnreadCount();
    void this.follow();
  }

  /** Hears of new messages until the chat is left, or until the service has been silent for minutes. */
  async follow(): Promise<void> {
    if (this.disposed) return;
    this.set({ isLive: true });
    await ChatStreamService.joinTicketChat(this.id, {
      onMessage: this.hear,
      onConnected: () => void this.catchUp(),
    });
    this.set({ isLive: false });
  }

  async loadOlder(): Promise<void> {
    if (this.loadingOlder || !this.state.hasOlder) return;
    this.loadingOlder = true;
    const result = await TicketRepository.fetchChatMessages(this.id, this.olderThan);
    this.loadingOlder = false;
    if (!result.isSuccess) return this.set({ error: ticketErrorText(result, '更多聊天记录加载失败') });
    const { messages, lastId, hasMore } = result.data;
    this.olderThan = lastId;
    this.set({ messages: mergeMessages(this.state.messages, messages), hasOlder: hasMore, error: '' });
  }

  /** Whatever of the talk could not be had is asked for again. */
  readonly retry = (): void => void (this.opening === 'done' ? this.loadOlder() : this.open());

  async sendReply(): Promise<void> {
    const text = this.state.reply.trim();
    if (text === '' || this.state.sending) return;
    if (countCharacters(text) > longestReply) return ToastService.error('content最多支持2000个字符');
    this.set({ sending: 'reply' });
    const isTaken = () => {
      this.taken = text;
      this.set({ reply: this.unsent });
    };
    const fault = await this.deliver(text, MessageType.text, '发送失败', isTaken);
    if (!fault) isTaken();
    if (fault && !this.disposed) this.refuse(fault);
    this.set({ sending: undefined });
  }

  async sendImages(): Promise<void> {
    if (this.state.sending) return;
    const files = await PickedFiles.pictures({ many: true, quality: 82 });
    if (files.length === 0 || this.state.sending || this.disposed) return;
    this.set({ sending: 'images' });
    for (const file of files) {
      const fault = pictureFault(file) ?? (await this.sendImage(file.path));
      if (this.disposed) return;
      if (fault) this.refuse(fault);
    }
    this.set({ sending: undefined });
  }

  override dispose(): void {
    if (this.disposed) return;
    super.dispose();
    Application.eventBus.fire(new CancelIMEvent());
  }

  /** Answers why it could not be sent. */
  private async sendImage(file: string): Promise<string | undefined> {
    const upload = await TicketRepository.uploadImage(file);
    if (!upload.isSuccess) return ticketErrorText(upload, '图片上传失败');
    if (upload.data === '') return '图片上传返回异常';
    return this.deliver(upload.data, MessageType.image, '图片发送失败');
  }

  /** Answers why it could not be sent. */
  private async deliver(
    content: string,
    type: number,
    refusal: string,
    onTakenLater = () => {},
  ): Promise<string | undefined> {
    const sent = await doOnce({
      thing: { kind: 'ticket message', ticket: this.id, content },
      name: '发送客服消息',
      refusal,
      send: (mission) => TicketRepository.sendMessage(content, this.id, type, mission),
    });
    if (sent?.state === 'done') {
      const message = TicketRepository.sentMessage(sent.answer);
      if (message) this.add([message]);
      else await this.catchUp();
      // Whoever says something wants to hear the answer, also in a talk that could not be opened before.
      if (!this.disposed) void this.open();
      return undefined;
    }
    if (sent?.state === 'unclear')
      void sent.end?.then(({ state }) => {
        if (state !== 'done') return;
        onTakenLater();
        void this.catchUp();
      });
    // Without an outcome the same words are on their way already, from before the talk was left.
    return sent?.reason ?? goesOn;
  }

  private refuse(reason: string): void {
    ToastService.error(reason);
    if (reason.includes('已完结')) this.set({ ticket: { ...this.state.ticket, status: 'closed' } });
  }

  private begin({ ticket, messages, lastId, hasMore }: TicketChatPage): void {
    this.olderThan = lastId;
    this.set({ ticket: this.refreshed(ticket), messages, hasOlder: hasMore, loading: false });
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
      if (message?.ticketId !== this.id || this.disposed) return;
      this.add([message], this.state.ticket.status === 'pending' ? { status: 'processing' } : {});
      void syncTicketUnreadCount();
    } catch (error) {
      appLog(`解析工单客服消息失败: ${error}`);
    }
  };
}
