/*
 * Lists the tickets, starting from those already known while the service is asked, and hands the
 * chosen one to `onChoose`. A `PagedList` holds the tickets and loads them; `PagedListView` puts
 * them in order for display and draws each as a `TicketCard`.
 */
import { useCallback, useState } from 'react';
import { byUrgency, type ServiceTicket } from '@/domain/models/ticket';
import { PagedList } from '@/kit/paged/paged_list';
import { PagedListView } from '@/kit/paged/paged_list_view';
import { Scaffold } from '@/kit/widgets/scaffold';
import { loadTickets } from '../online_service_controller';
import { WhiteGround } from '../white_ground';
import { TicketCard } from './ticket_card';
import styles from './ticket_history_page.module.css';

interface TicketHistoryPageProps {
  /** Shown until the service has answered. */
  known: readonly ServiceTicket[];
  onChoose: (ticket: ServiceTicket) => void;
}

/**
 * Copies first, because `sort` works in place and the given array is not this function's to
 * change.
 */
const inOrder = (tickets: readonly ServiceTicket[]) => [...tickets].sort(byUrgency);

/** All tickets: what is being looked at first, what is closed last. */
export function TicketHistoryPage({ known, onChoose }: TicketHistoryPageProps) {
  // The list is made when the page is mounted, so a later change of `known` does not reach it. The
  // known tickets go in before `refresh` starts, or the page would begin empty.
  const [list] = useState(() => {
    const tickets = new PagedList({ load: loadTickets('历史工单加载失败'), key: ({ id }: ServiceTicket) => id });
    tickets.prepend(...known);
    void tickets.refresh();
    return tickets;
  });
  const row = useCallback((ticket: ServiceTicket) => <TicketCard ticket={ticket} onOpen={onChoose} />, [onChoose]);
  return (
    <WhiteGround>
      <Scaffold title="历史工单" scrolls={false}>
        <PagedListView
          list={list}
          row={row}
          arrange={inOrder}
          keyOf={({ id }: ServiceTicket) => id}
          estimate={68}
          rowsClassName={styles.rows}
          emptyText="暂无历史工单"
        />
      </Scaffold>
    </WhiteGround>
  );
}
