/*
 * Draws one ticket as a card that is a single button and hands the whole ticket to `onOpen` when
 * it is pressed. The status picks icon and colour from `statusLooks`, the same table the chip
 * reads, so a changed entry reaches both. The card keeps no state of its own.
 */
import { ChevronRight } from 'lucide-react';
import type { CSSProperties } from 'react';
import type { ServiceTicket } from '@/domain/models/ticket';
import { Icon } from '@/kit/widgets/icon';
import { IconBox } from '@/kit/widgets/icon_box';
import { NameLine, Words } from '@/kit/widgets/rows';
import { CardButton } from '../white_ground';
import styles from './ticket_card.module.css';
import { StatusChip, statusLooks } from './ticket_status';

interface TicketCardProps {
  ticket: ServiceTicket;
  onOpen: (ticket: ServiceTicket) => void;
}

/** One ticket in a list. */
export function TicketCard({ ticket, onOpen }: TicketCardProps) {
  // `id` stands in below when `ticketNo` is empty, so the card still shows a number.
  const { id, ticketNo, status, categoryName, description, hasUnread } = ticket;
  // The colour goes two ways: to the icon box as `hue`, and to the card's styles as the CSS
  // variable `--hue`.
  const { icon, colour } = statusLooks[status];
  return (
    <CardButton
      className={hasUnread ? styles.unread : ''}
      style={{ '--hue': colour } as CSSProperties}
      onClick={() => onOpen(ticket)}
    >
      <IconBox of={icon} hue={colour} className={styles.badge} />
      <span className={styles.words}>
        <NameLine className={styles.first}>
          <Words>单号 {ticketNo || id}</Words>
          <StatusChip status={status} />
        </NameLine>
        <NameLine className={styles.second}>
          <small>{categoryName}</small>
          <Words>{description}</Words>
        </NameLine>
      </span>
      {hasUnread && <i className={styles.dot} role="img" aria-label="有新回复" />}
      <Icon of={ChevronRight} size={18} className={styles.on} />
    </CardButton>
  );
}
