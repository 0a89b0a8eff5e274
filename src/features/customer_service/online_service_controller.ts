import { BasePageController } from '@/core/state/base_page_controller';
import { TicketRepository, ticketErrorText } from '@/data/repositories/ticket_repository';
import { byUrgency, type ServiceTicket, type TicketCategory } from '@/domain/models/ticket';
import { KxDialog } from '@/kit/dialogs/kx_dialog';
import type { PageAnswer } from '@/kit/paged/paged_list';
import { PagedList } from '@/kit/paged/paged_list';
import { phone } from '@/platform/phone';
import { FeedbackFormController, mostOpenTickets } from './feedback/feedback_form_controller';
import { TicketChatController } from './tickets/ticket_chat_controller';
import { syncTicketUnreadCount } from './tickets/unread_tickets';

const pollEvery = 45_000;

/** Offered until the service has named its own. */
const usualCategories: readonly TicketCategory[] = [
  { id: 1, name: '充值' },
  { id: 2, name: '提现' },
  { id: 3, name: '游戏' },
  { id: 4, name: '观影' },
  { id: 5, name: '功能' },
  { id: 0, name: '其他' },
];

interface OnlineServiceState {
  categories: readonly TicketCategory[];
  /** The ticket that is being talked about; without one the home shows. */
  chat: TicketChatController | undefined;
}

export const openTickets = (tickets: readonly ServiceTicket[]): ServiceTicket[] =>
  tickets.filter(({ status }) => status !== 'closed');

/** One page of all tickets, for a list that shows why there is none. */
export const loadTickets =
  (failure: string) =>
  async (cursor: number | undefined): Promise<PageAnswer<ServiceTicket, number>> => {
    const result = await TicketRepository.fetchTickets(cursor);
    if (!result.isSuccess) return { failure: ticketErrorText(result, failure) };
    return { items: [...result.data.items], next: result.data.lastId };
  };

/** Customer service: a question, the tickets that came of earlier ones, and the talk about one of them. */
export class OnlineServiceController extends BasePageController<OnlineServiceState> {
  readonly pageName = 'online_service';
  readonly tickets = new PagedList<ServiceTicket>({ load: loadTickets('工单加载失败'), key: ({ id }) => id });
  readonly form = new FeedbackFormController({
    all: () => this.tickets.state.items,
    openCount: () => openTickets(this.tickets.state.items).length,
    refresh: () => this.tickets.refresh(),
    onSubmitted: (ticket) => {
      this.tickets.prepend(ticket);
      this.openTicket(ticket);
    },
    onTooMany: () => this.tellQuota(),
  });
  /** By their tickets. Those that were left keep what was written in them, and go on sending. */
  private readonly talks = new Map<number, TicketChatController>();

  constructor() {
    super({ categories: usualCategories, chat: undefined });
  }

  /** In the form, or in a talk that was left. */
  get hasWords(): boolean {
    return this.form.hasWords || [...this.talks.values()].some(({ hasWords }) => hasWords);
  }

  get isSending(): boolean {
    return this.form.state.submitting || [...this.talks.values()].some(({ state }) => state.sending);
  }

  protected override async onInit(): Promise<void> {
    const timer = setInterval(syncTicketUnreadCount, pollEvery);
    this.subscriptions.push(
      () => clearInterval(timer),
      phone.lifecycle.subscribe(() => {
        if (phone.lifecycle.value === 'resumed') void syncTicketUnreadCount();
      }),
    );
    await this.refresh();
  }

  async refresh(): Promise<void> {
    await Promise.all([this.loadCategories(), this.tickets.refresh(), syncTicketUnreadCount()]);
  }

  openTicket(ticket: ServiceTicket): void {
    this.state.chat?.leave();
    this.tickets.replace((one) => (one.id === ticket.id ? { ...one, hasUnread: false } : one));
    const chat = this.talks.get(ticket.id) ?? new TicketChatController(ticket);
    this.talks.set(ticket.id, chat);
    this.set({ chat });
    chat.enter(ticket);
  }

  leaveChat(): void {
    this.state.chat?.leave();
    this.set({ chat: undefined });
    void this.tickets.refresh();
  }

  tellQuota(): void {
    // One that was closed meanwhile makes room by itself.
    void this.tickets.refresh();
    KxDialog.alert(
      `您的反馈通道已被占用（活跃工单已达${mostOpenTickets}个上限）。请在下方历史反馈记录中继续与客服沟通。当已有问题被客服处理完结后，即可重新发起新反馈。`,
      { title: '反馈通道已被占用', yes: '知道了' },
    );
  }

  /** The three that matter most now. */
  static activeOf(tickets: readonly ServiceTicket[]): ServiceTicket[] {
    return openTickets(tickets).sort(byUrgency).slice(0, mostOpenTickets);
  }

  override dispose(): void {
    for (const talk of this.talks.values()) talk.dispose();
    this.form.dispose();
    this.tickets.dispose();
    super.dispose();
  }

  private async loadCategories(): Promise<void> {
    const result = await TicketRepository.fetchCategories();
    if (result.isSuccess && result.data) this.set({ categories: result.data });
  }
}
