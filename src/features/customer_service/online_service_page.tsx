/*
 * Shows the customer service home and lays the talk about a ticket over it when the controller's
 * state holds one. The home joins the feedback form, the active tickets and the way to the
 * history, all fed by one controller and its ticket list. Opening a ticket, from a card or from
 * the history, goes through that controller, which sets the talk; going back clears it. The footer
 * button submits the form, or explains the limit when too many tickets are open.
 */
import { ChevronRight, Headset } from 'lucide-react';
import { useEffect } from 'react';
import { type Entry, navigator } from '@/core/router/navigator';
import { useEntry } from '@/core/router/page';
import { usePageController } from '@/core/state/base_page_controller';
import { useStore } from '@/core/state/use_store';
import type { ServiceTicket } from '@/domain/models/ticket';
import { mayLeaveWords } from '@/kit/forms/ask_before_leaving';
import { footerOf } from '@/kit/paged/paged_list_view';
import { RefreshList } from '@/kit/paged/refresh_list';
import { ErrorBand } from '@/kit/talk/error_band';
import { ToastService } from '@/kit/toast/toast_service';
import { Button } from '@/kit/widgets/button';
import { Icon } from '@/kit/widgets/icon';
import { StateChip } from '@/kit/widgets/marks';
import { Scaffold } from '@/kit/widgets/scaffold';
import { Spinner } from '@/kit/widgets/spinner';
import { FeedbackForm } from './feedback/feedback_form';
import { mostOpenTickets } from './feedback/feedback_form_controller';
import { OnlineServiceController, openTickets } from './online_service_controller';
import styles from './online_service_page.module.css';
import { TicketCard } from './tickets/ticket_card';
import { TicketChat } from './tickets/ticket_chat';
import { TicketHistoryPage } from './tickets/ticket_history_page';
import { WhiteGround } from './white_ground';

/** Customer service: its home, or in its place the talk about one ticket. */
export function NewOnlineServicePage() {
  const page = usePageController(() => new OnlineServiceController());
  const entry = useEntry();
  // The home stays mounted but inert under a talk, so its form is not rebuilt on return. The talk
  // is keyed by ticket id, so another ticket gets a fresh view.
  const chat = useStore(page, (state) => state.chat);
  useEffect(() => {
    // Reads page.state at the moment of going back, not the rendered chat, so the guard need not
    // be set again with each talk. An open talk uses up the step: it closes and the answer is
    // false.
    entry.backGuard = () => {
      if (page.state.chat) {
        page.leaveChat();
        return false;
      }
      // Sending goes on without the page, so the person is only told. Whether they may leave
      // depends on words not yet sent, in the form or in a talk.
      if (page.isSending) ToastService.show('离开后会继续发送');
      return mayLeaveWords(page.hasWords);
    };
  }, [entry, page]);
  return (
    <WhiteGround>
      <div className={styles.face} data-shown={!chat} inert={chat !== undefined}>
        <Home page={page} />
      </div>
      {chat && (
        <div className={styles.face} data-shown key={chat.state.ticket.id}>
          <TicketChat chat={chat} onLeave={() => page.leaveChat()} />
        </div>
      )}
    </WhiteGround>
  );
}

function Home({ page }: { page: OnlineServiceController }) {
  const categories = useStore(page, (state) => state.categories);
  const submitting = useStore(page.form, (state) => state.submitting);
  const tickets = useStore(page.tickets);
  // Counts only the tickets loaded so far, so it can grow as more pages arrive.
  const openCount = openTickets(tickets.items).length;
  // The button stays pressable when full and opens the explanation instead of submitting.
  const isFull = openCount >= mostOpenTickets;
  // An empty list says nothing until it has ended: only then are there truly no tickets. Before
  // that neither the count nor the limit can be relied on.
  const isKnown = tickets.items.length > 0 || tickets.ended;
  // Keeps the button busy during the first load. After a failure this is false, so the form can
  // still be submitted while the error band offers a retry.
  const isAsking = !isKnown && !tickets.failure;
  // Leaves out the list footer where it has nothing to add: no tickets, no further pages, or a
  // failure that the band already shows.
  const isOver = tickets.items.length === 0 || tickets.ended || tickets.failure;
  return (
    <Scaffold
      title="在线客服"
      scrolls={false}
      actions={
        <span className={styles.channel}>
          <StateChip look="bad">{isFull ? '通道占满' : '在线'}</StateChip>
        </span>
      }
      footer={
        <Button
          wide
          busy={submitting || isAsking}
          className={isFull ? styles.full : ''}
          onClick={() => (isFull ? page.tellQuota() : void page.form.submit())}
        >
          {submitting ? '提交中...' : isFull ? '反馈通道已占用' : '提交反馈'}
        </Button>
      }
    >
      <RefreshList
        onRefresh={() => page.refresh()}
        onMore={() => void page.tickets.loadMore()}
        footer={isOver ? undefined : footerOf(tickets)}
      >
        <div className={styles.content}>
          <section className={styles.hero}>
            <span>
              <Icon of={Headset} size={28} />
            </span>
            <div>
              <h2>先描述问题，再精准派单</h2>
              <p>分类、附件与历史会话在同一页完成，客服回复后会保留完整上下文。</p>
            </div>
          </section>
          {tickets.failure && <ErrorBand text={tickets.failure} retry={() => void page.tickets.refresh()} />}
          <FeedbackForm form={page.form} categories={categories} />
          <header className={styles.past}>
            <h2>历史反馈记录</h2>
            {isKnown && (
              <StateChip look="bad">
                活跃 {openCount}/{mostOpenTickets}
              </StateChip>
            )}
            <button type="button" onClick={() => void openHistory(page)}>
              查看历史工单
              <Icon of={ChevronRight} size={16} />
            </button>
          </header>
          {(isKnown || isAsking) && <ActiveTickets page={page} />}
        </div>
      </RefreshList>
    </Scaffold>
  );
}

function ActiveTickets({ page }: { page: OnlineServiceController }) {
  const { items, ended, rests } = useStore(page.tickets);
  // Open tickets only, sorted by urgency and cut to three. Closed ones are reached through the
  // history.
  const active = OnlineServiceController.activeOf(items);
  if (active.length > 0)
    return (
      <div className={styles.tickets}>
        {active.map((ticket) => (
          <TicketCard key={page.tickets.keyOf(ticket)} ticket={ticket} onOpen={(one) => page.openTicket(one)} />
        ))}
      </div>
    );
  // No open ticket among those loaded, but more may follow, so it is too early to say there are
  // none.
  if (!ended && !rests)
    return (
      <div className={styles.none}>
        <Spinner size={20} brand />
      </div>
    );
  // With five loaded tickets, all closed, the note points to the history; with none at all it says
  // that tickets will appear here.
  return (
    <div className={styles.none}>
      <Icon of={Headset} size={24} />
      <b>暂无历史反馈记录</b>
      <p>{items.length > 0 ? '已完结工单可在历史工单中查看' : '提交后会在这里生成工单'}</p>
    </div>
  );
}

async function openHistory(page: OnlineServiceController): Promise<void> {
  const view = (entry: Entry<ServiceTicket>) => (
    <TicketHistoryPage known={page.tickets.state.items} onChoose={(ticket) => entry.close(ticket)} />
  );
  // The cast is for the types alone: open expects a view of a plain Entry, while this one closes
  // with a ticket.
  const history = navigator.open<ServiceTicket>({
    kind: 'page',
    name: 'ticket_history',
    view: view as (entry: Entry) => React.ReactNode,
  });
  const ticket = await history.result;
  // The page may have gone while the history was open, and its controller must not be used after
  // that.
  if (page.disposed) return;
  if (ticket) page.openTicket(ticket);
  // Some may have been closed by now.
  else void page.tickets.refresh();
}
