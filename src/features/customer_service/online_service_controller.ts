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
  /** The talks that were left: each knows what was written in it and not sent. */
  private readonly left = new Map<number, TicketChatController>();

  constructor() {
    super({ categories: usualCategories, chat: undefined });
  }

  /** In the form, or in a talk that was left. */
  get hasWords(): boolean {
    return this.form.hasWords || [...this.left.values()].some(({ unsent }) => unsent.trim() !== '');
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
    this.closeChat();
    this.tickets.replace((one) => (one.id === ticket.id ? { ...one, hasUnread: false } : one));
    const chat = new TicketChatController(ticket, this.left.get(ticket.id)?.unsent);
    this.set({ chat });
    void chat.open();
  }

  leaveChat(): void {
    this.closeChat();
    this.set({ chat: undefined });
    void this.tickets.refresh();
  }

  tellQuota(): void {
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
    this.closeChat();
    this.form.dispose();
    this.tickets.dispose();
    super.dispose();
  }

  private closeChat(): void {
    const { chat } = this.state;
    if (!chat) return;
    this.left.set(chat.state.ticket.id, chat);
    chat.dispose();
  }

  private async loadCategories(): Promise<void> {
    const result = await TicketRepository.fetchCategories();
    if (result.isSuccess && result.data) this.set({ categories: result.data });
  }
}
